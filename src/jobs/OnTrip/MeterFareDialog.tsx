import { useState } from 'react'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { confirmAmount } from './confirmAmount'

type Props = {
  visible: boolean
  /** The fare that the driver has typed before, even if the page was loaded anew since. */
  typed?: string
  /** Gets the fare, or nothing if the driver does not want to end the job after all. */
  onClose: (fare?: string) => void
}

/** Asks the driver for the fare that his meter shows. */
export function MeterFareDialog({ visible, typed = '', onClose }: Props) {
  const [fare, setFare] = useState(typed)
  const [isRefused, setIsRefused] = useState(false)
  const [isConfirming, setIsConfirming] = useState(false)

  function add(): void {
    // The text field accepts a decimal point without any figure.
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
