import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import type { VehicleStepParams } from '#/core/navigation/params/auth'
import { StepsItem } from '#/features/registration/StepsItem'
import { type Subject, stepHeader } from '#/features/registration/useStep'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { FormBody } from '#/ui/forms/FormBody'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { MainContainer } from '#/ui/screen/MainContainer'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { textStyle } from '#/ui/textStyle'
import { DocumentRow } from './DocumentRow'
import { useUploadDocuments } from './useUploadDocuments'

function UploadDocumentUI(subject: Subject) {
  const { step, list, photos, moveOn, onDocumentClicked, onSubmitClicked } = useUploadDocuments(subject)
  const title = subject.isForDriver ? Strings.PersonalDocument : Strings.VehicleDocuments
  return (
    <MainContainer header={stepHeader(title, moveOn)}>
      <StepsItem stepNo={step} />
      <FormBody button={<Button title={Strings.btnNext} onPress={onSubmitClicked} />}>
        <View style={styles.introduction}>
          <Text role="heading" style={styles.heading}>
            {Strings.Uploadrequireddocument}
          </Text>
          <Text style={styles.caption}>{Strings.UploadInfo}</Text>
        </View>
        {list.status === 'failed' && <LoadFailed onRetry={list.reload} />}
        {list.data?.map((type, index) => (
          <DocumentRow
            key={type.document_type_id}
            type={type}
            badge={index + 1}
            hasPhoto={!!photos[type.document_type_id]}
            onPick={() => onDocumentClicked(type.document_type_id)}
          />
        ))}
      </FormBody>
    </MainContainer>
  )
}

export const UploadDocumentsDriver = WarpperComponent(() => <UploadDocumentUI isForDriver />)

export const UploadDocumentsVehicle = WarpperComponent(
  ({ route }: { route: { params?: VehicleStepParams } }) => (
    <UploadDocumentUI isForDriver={false} vehicleId={route.params?.vehicleId} />
  ),
)

const styles = StyleSheet.create({
  introduction: { gap: SizeScale.size4, marginBottom: SizeScale.size8 },
  heading: textStyle('semibold', 20),
  caption: textStyle('regular', 15, Colors.BlackColor600),
})
