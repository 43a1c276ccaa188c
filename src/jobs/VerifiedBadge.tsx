import { Image } from 'react-native'
import { Images } from '#/config/look/Images'

/** Shows whether the company has checked the customer's identity. */
export const VerifiedBadge = ({ isVerified }: { isVerified: boolean }) => (
  <Image
    source={isVerified ? Images.ic_verified : Images.ic_not_verified}
    aria-label={isVerified ? 'Verified' : 'Not verified'}
    style={{ width: 20, height: 20 }}
  />
)
