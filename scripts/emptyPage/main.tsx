// The smallest possible page with the libraries on which the application's homes are built.
import { createDrawerNavigator } from '@react-navigation/drawer'
import { NavigationContainer } from '@react-navigation/native'
import { createStackNavigator } from '@react-navigation/stack'
import { AppRegistry, Text } from 'react-native'
import { Provider } from 'react-redux'
import { legacy_createStore } from 'redux'

const store = legacy_createStore(() => ({}))
const Stack = createStackNavigator()
const Drawer = createDrawerNavigator()

const Empty = () => <Text aria-label="Empty">Empty</Text>

const Home = () => (
  <Drawer.Navigator screenOptions={{ headerShown: false }}>
    <Drawer.Screen name="Empty" component={Empty} />
  </Drawer.Navigator>
)

const Page = () => (
  <Provider store={store}>
    <NavigationContainer>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Home" component={Home} />
      </Stack.Navigator>
    </NavigationContainer>
  </Provider>
)

AppRegistry.registerComponent('empty', () => Page)
AppRegistry.runApplication('empty', { rootTag: document.getElementById('root') })
