import { useState } from 'react'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { confirmAmount } from './confirmAmount'

type Props = {
  visible: boolean
  /** As he has typed it before, also on an earlier page. */
  typed?: string
  /** Gets the fare; nothing when the job is not to end after all. */
  onClose: (fare?: string) => void
}

/** Takes the fare that the driver reads off his meter. */
export function MeterFareDialog({ visible, typed = '', onClose }: Props) {
  const [fare, setFare] = useState(typed)
  const [isRefused, setIsRefused] = useState(false)
  const [isConfirming, setIsConfirming] = useState(false)

  function add(): void {
    // The field lets a lone point through.
    if (fare === '' || Number.isNaN(Number(fare))) {
      setIsRefused(true)
      return
    }
    setIsConfirming(true)
    confirmAmount(
      Strings.confirm_meter_fare,
      fare,
      () => onClose(fare),
      () => setIsConfirming(false),
    )
  }

  return (
    <AlertDialog
      visible={visible && !isConfirming}
      title={Strings.AddMeterFare}
      cancelable={false}
      negativeButton={{ title: Strings.btnCANCEL, onPress: () => onClose() }}
      positiveButton={{ title: Strings.Add, onPress: add }}
    >
      <CustomTextInput
        disabledFloating
        label={Strings.AddMeterFare}
        inputType="numeric"
        value={fare}
        error={isRefused ? Strings.val_taxi_fare : undefined}
        onChangeText={text => {
          setFare(text)
          setIsRefused(false)
        }}
      />
    </AlertDialog>
  )
}
