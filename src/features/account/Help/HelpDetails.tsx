/*
 * Draws the form for reporting one issue. The heading and the description come from the route's
 * params, while `useIssueForm` holds the message and sends it.
 */
import { StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { FormScreen } from '#/features/account/FormScreen'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { textStyle } from '#/ui/textStyle'
import { useIssueForm } from './useHelp'

/** The driver writes what is wrong, under the reason that he has chosen. */
export function HelpDetails({ route: { params } }: { route: { params: RouteParams['HelpDetails'] } }) {
  const { form, onSubmitClicked } = useIssueForm(params)
  // The `!!` matters for an empty description: it gives `false`, which React skips, whereas a bare
  // string outside a `Text` is an error in React Native. The field's props from the form are
  // spread last and so win over the ones written before them.
  return (
    <FormScreen title={Strings.HELP} button={<Button title={Strings.Submit} onPress={onSubmitClicked} />}>
      <Text role="heading" aria-level={2} style={styles.title}>
        {params.title}
      </Text>
      {!!params.description && <Text style={styles.description}>{params.description}</Text>}
      <CustomTextInput
        label={Strings.btnMessage}
        multiline
        minHeight={SizeScale.size100}
        autoCapitalize="sentences"
        {...form.field('message')}
      />
    </FormScreen>
  )
}

const styles = StyleSheet.create({
  title: textStyle('semibold', 20),
  description: textStyle('regular', 15, Colors.BlackColor700),
})
