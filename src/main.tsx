import { AppRegistry } from 'react-native'
import { AppRoot } from '#/app/AppRoot'
import { handleSessionEnd } from '#/resources/sessionEnd'

handleSessionEnd()
AppRegistry.registerComponent('driver', () => AppRoot)
AppRegistry.runApplication('driver', { rootTag: document.getElementById('root') })
