import { Pressable, StyleSheet, Text, View } from 'react-native'

type Props = {
  route: { name: string }
  navigation: { canGoBack(): boolean; goBack(): void; openDrawer?(): void }
}

/** For the tests of navigation: a screen that shows its route's name, with buttons for the menu and the way back. */
export function NamedScreen({ route, navigation }: Props) {
  return (
    <View style={styles.screen}>
      <Text role="heading" style={styles.name}>
        {route.name}
      </Text>
      {navigation.openDrawer && (
        <Pressable role="button" onPress={() => navigation.openDrawer?.()}>
          <Text>Menu</Text>
        </Pressable>
      )}
      {navigation.canGoBack() && (
        <Pressable role="button" onPress={() => navigation.goBack()}>
          <Text>Back</Text>
        </Pressable>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 24, backgroundColor: 'white' },
  name: { fontSize: 20 },
})
