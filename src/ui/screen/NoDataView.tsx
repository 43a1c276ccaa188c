import { Image, type ImageSourcePropType, StatusBar, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { mirrored } from '#/ui/mirrored'
import { ScrollContainer } from './ScrollContainer'

type Props = {
  message?: string
  image?: ImageSourcePropType
  showBack?: boolean
  onBack?: () => void
  /** Called when the driver pulls the screen down. */
  onRefresh?: () => void
  refreshing?: boolean
}

/** A message in the middle of the available space, such as that a list is empty. */
export const EmptyNotice = ({ message, image }: Pick<Props, 'message' | 'image'>) => (
  <View style={styles.column}>
    {image && <Image source={image} resizeMode="contain" style={styles.image} />}
    <Text style={styles.message}>{message}</Text>
  </View>
)

/** Shown in place of an empty list. */
export function NoDataView({ message, image, showBack = false, onBack, onRefresh, refreshing }: Props) {
  return (
    <ScrollContainer onRefresh={onRefresh} refreshing={refreshing} style={styles.page}>
      {showBack && (
        <ImageButton
          aria-label="Back"
          source={Images.ic_BackWhiteIcon}
          style={[styles.backIcon, mirrored()]}
          containerStyle={styles.back}
          onPress={onBack}
        />
      )}
      <EmptyNotice message={message} image={image} />
    </ScrollContainer>
  )
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.Defaultwhite },
  // With the padding, the area that takes touches is larger than the arrow. The arrow itself is 16 from the side and 10
  // from the top.
  back: { alignSelf: 'flex-start', marginTop: StatusBar.currentHeight ?? 0, marginStart: 6, padding: 10 },
  // Dark, because the background is white here, unlike that of a header.
  backIcon: { tintColor: Colors.BlackColor900 },
  column: { flexGrow: 1, padding: 24, alignItems: 'center', justifyContent: 'center' },
  image: { width: 80, height: 80 },
  message: {
    marginTop: 10,
    color: Colors.BlackColor700,
    fontFamily: Fonts.name.semibold,
    fontSize: Fonts.size._17px,
    textAlign: 'center',
  },
})
