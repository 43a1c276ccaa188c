/*
 * Draws the account page of the signed-in driver: a coloured band with name and portrait, rows of
 * facts, the vehicle, and the buttons to change or delete the account. Its data comes from three
 * separate loads. The account profile decides whether the page shows at all, since everything
 * below the header is built from the `user` that the outer `WhenLoaded` hands down. Gender and
 * address come from a second load and may turn up later or not at all. The vehicle is loaded by
 * its own component, which mounts only as part of the page that the profile opens.
 */
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { fullName, joinWords } from '#/base/joinWords'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { rowStyles } from '#/features/account/rows'
import { getFormatedBetweenTwoDates } from '#/rules/durations'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CommonStyle } from '#/ui/CommonStyle'
import { Icon } from '#/ui/Icon'
import { MyNetworkImage } from '#/ui/MyNetworkImage'
import { SectionTitle } from '#/ui/SectionTitle'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { useLoaded } from '#/ui/screen/useLoaded'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { loadVehicle, usePersonalInfo } from './usePersonalInfo'
import { NumberPlate, VehiclePicture } from './vehicleParts'

/**
 * `text` may be missing, as the address is until the driver's detail has arrived. The row is still
 * drawn with its icon and minimum height, so a text that comes late fills a waiting row instead of
 * pushing the rows below it down.
 */
const Fact = ({ icon, text, isPhone }: { icon: ImageSourcePropType; text?: string; isPhone?: boolean }) => (
  <View style={[rowStyles.row, styles.fact]}>
    <Image source={icon} resizeMode="contain" style={rowStyles.icon} />
    <View style={rowStyles.texts}>
      <Text style={[rowStyles.title, isPhone && rowStyles.phone]}>{text}</Text>
    </View>
  </View>
)

/**
 * A component of its own, so that waiting for the vehicle concerns only this block and not the
 * whole page. `useLoaded` is a hook, though it stands inside a prop: it runs on each render, and
 * must not move into a condition or into the function below. With no vehicle, `loadVehicle` gives
 * an empty record, so each field read here may be undefined.
 */
const Vehicle = () => (
  <View style={styles.vehicle}>
    <WhenLoaded loaded={useLoaded(loadVehicle)}>
      {vehicle => (
        <View style={rowStyles.row}>
          <VehiclePicture vehicle={vehicle} />
          <View style={rowStyles.texts}>
            <Text style={rowStyles.title}>{joinWords(vehicle.brand_name, vehicle.color)}</Text>
            <View style={styles.line}>
              <NumberPlate vehicle={vehicle} />
              <Text style={rowStyles.subtitle}>{vehicle.model_name}</Text>
            </View>
          </View>
        </View>
      )}
    </WhenLoaded>
  </View>
)

/** Who the driver is and what he drives, with the ways to change or delete his account. */
export function PersonalInfo() {
  // `gender` is undefined both while it loads and when the server has none, and its row is then
  // left out, unlike the address row. Its two values also serve as keys of `Strings`. The delete
  // button needs no condition here, because `onDeleteClicked` itself shows a notice instead of the
  // question while the driver is online or has work left.
  const { profile, gender, address, onEditClicked, onDeleteClicked } = usePersonalInfo()
  return (
    <MainContainer isWide header={backHeader(Strings.myprofile)}>
      <WhenLoaded loaded={profile}>
        {user => (
          <ScrollContainer>
            <View style={styles.band}>
              <View style={[styles.head, CommonStyle.columnStyle]}>
                <Text style={styles.name}>{fullName(user)}</Text>
                <MyNetworkImage source={{ uri: user.image }} style={styles.portrait} />
              </View>
            </View>
            <View style={CommonStyle.columnStyle}>
              <SectionTitle title={Strings.personaInfoTitle} />
              <Fact
                icon={Images.ic_CalendarBlackIcon}
                text={user.created_date && getFormatedBetweenTwoDates(user.created_date)}
              />
              <Fact
                icon={Images.ic_ContactNumberBlackIcon}
                text={joinWords(user.dial_code, user.phone_number)}
                isPhone
              />
              <Fact icon={Images.ic_EmailBlackIcon} text={user.email} />
              <Fact icon={Images.ic_AddressBlackIcon} text={address} />
              {gender && (
                <View style={[rowStyles.row, styles.fact]}>
                  <Icon
                    name={gender === 'Male' ? 'male' : 'female'}
                    size={SizeScale.size24}
                    color={Colors.BlackColor900}
                  />
                  <Text style={rowStyles.title}>{Strings[gender]}</Text>
                </View>
              )}
              {!EditionConfig.disabledEditProfile && (
                <Button bordered title={Strings.Editprofile} style={styles.button} onPress={onEditClicked} />
              )}
              <SectionTitle title={Strings.vehicleInfoTitle} />
              <Vehicle />
              <Button
                bordered
                title={Strings.delete_account}
                buttonTextStyle={styles.danger}
                style={styles.button}
                onPress={onDeleteClicked}
              />
            </View>
          </ScrollContainer>
        )}
      </WhenLoaded>
    </MainContainer>
  )
}

/**
 * The portrait's radius is half its side, 40 of 80, which makes it a circle. The minimum height of
 * `vehicle` holds its place while it loads.
 */
const styles = StyleSheet.create({
  band: { backgroundColor: Colors.PrimaryColor700 },
  head: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size16, padding: SizeScale.size16 },
  name: { ...textStyle('semibold', 24, Colors.Defaultwhite), flex: 1 },
  portrait: { width: 80, height: 80, borderRadius: 40 },
  fact: { minHeight: SizeScale.size48 },
  vehicle: { minHeight: 80 },
  line: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size8 },
  button: { margin: SizeScale.size16 },
  danger: { color: Colors.RedColor800 },
})
