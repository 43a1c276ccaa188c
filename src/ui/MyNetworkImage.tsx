import { useState } from 'react'
import { Image, type ImageProps, type ImageURISource, StyleSheet, View } from 'react-native'
import { Images } from '#/config/look/Images'

type Props = Omit<ImageProps, 'source' | 'onError' | 'onLoadEnd'> & {
  source: ImageURISource
  /** Shown until the picture has loaded, or if it cannot be loaded. */
  placeholder?: ImageProps['source']
}

/** A picture from the network. */
export function MyNetworkImage({
  source,
  placeholder = Images.ic_default_user_image,
  style,
  ...props
}: Props) {
  const [hasSettled, setHasSettled] = useState(false)
  const [failed, setFailed] = useState('')
  const { uri = '' } = source
  return (
    <View>
      {!hasSettled && <Image source={placeholder} style={[style, styles.behind]} />}
      <Image
        {...props}
        source={uri === failed ? placeholder : source}
        style={style}
        onError={() => setFailed(uri)}
        onLoadEnd={() => setHasSettled(true)}
      />
    </View>
  )
}

const styles = StyleSheet.create({ behind: { position: 'absolute', top: 0, start: 0 } })
