import { AppRegistry, Text, View } from 'react-native'
import { BuildSettings } from '#/config/BuildSettings'

function Hello() {
  return (
    <View style={{ flex: 1 }}>
      <Text>Hello {BuildSettings.APP_NAME}</Text>
    </View>
  )
}
AppRegistry.registerComponent('driver', () => Hello)
AppRegistry.runApplication('driver', { rootTag: document.getElementById('root') })
