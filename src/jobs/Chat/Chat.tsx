/*
 * Draws the chat as a log of messages above a row of quick replies and a text field. The messages,
 * the driver's id and the send function come from useChat; both bars call that same send, and what
 * they send comes back as a new line in the log. The half-typed text lives in InputBar alone, so a
 * quick reply leaves it untouched.
 */
import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { type StringKey, Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { mirrored } from '#/ui/mirrored'
import { closeHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { textStyle } from '#/ui/textStyle'
import { ChatLine } from './ChatLine'
import { type ChatProps, useChat } from './useChat'

/**
 * String keys rather than texts: the words are looked up when the row is drawn, and the same words
 * are what is sent. The order here is the order of the buttons.
 */
const QUICK_REPLIES: readonly StringKey[] = ['btnOkay', 'quickReply1', 'quickReply2', 'quickReply3']

/**
 * The send of useChat is async, but neither bar waits for it. The field is therefore emptied at
 * once, even if the message later turns out not to have been sent.
 */
type Sender = { send: (text: string) => void }

const QuickReplies = ({ send }: Sender) => (
  <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.replies}>
    {QUICK_REPLIES.map(key => (
      <Clickable key={key} style={styles.reply} onPress={() => send(Strings[key])}>
        <Text style={styles.replyText}>{Strings[key]}</Text>
      </Clickable>
    ))}
  </ScrollView>
)

function InputBar({ send }: Sender) {
  const [text, setText] = useState('')
  const submit = () => {
    // ' Two minutes ' goes out as 'Two minutes'; a field of blanks becomes empty, and nothing is
    // sent or cleared.
    const message = text.trim()
    if (!message) return
    send(message)
    setText('')
  }
  return (
    <View style={styles.bar}>
      <TextInput
        aria-label={Strings.sendMessage}
        placeholder={Strings.sendMessage}
        placeholderTextColor={Colors.BlackColor600}
        value={text}
        returnKeyType="send"
        style={styles.input}
        onChangeText={setText}
        onSubmitEditing={submit}
      />
      <ImageButton
        aria-label="Send"
        source={Images.ic_ChatSendIcon}
        style={[styles.sendIcon, mirrored()]}
        containerStyle={styles.send}
        onPress={submit}
      />
    </View>
  )
}

/** Messages between the driver and the rider of a job. */
export function Chat(props: ChatProps) {
  // A line opens a day if its date differs from that of the line before: after 23:58, a line at
  // 00:03 shows the date again. The first line has none before it, so it always does. The
  // comparison with driver is strict and relies on both ids being strings.
  const { name, lines, driver, send, close } = useChat(props)
  // Used to jump to the newest message whenever the height of the content changes, which covers
  // the first layout as well as each added line.
  const list = useRef<ScrollView>(null)
  return (
    <MainContainer
      isWide
      header={closeHeader([Strings.ChatwithRider, name].filter(Boolean).join(' • '), close)}
    >
      <ScrollView
        ref={list}
        role="log"
        style={styles.list}
        contentContainerStyle={styles.lines}
        onContentSizeChange={() => list.current?.scrollToEnd({ animated: false })}
      >
        <View role="list" style={styles.messages}>
          {lines.map((line, index) => (
            <ChatLine
              key={line._id}
              line={line}
              isOwn={line.user._id === driver}
              opensDay={line.createdAt.toDateString() !== lines[index - 1]?.createdAt.toDateString()}
            />
          ))}
        </View>
      </ScrollView>
      <QuickReplies send={send} />
      <InputBar send={send} />
    </MainContainer>
  )
}

/**
 * In lines, flexGrow with flex-end keeps a few messages at the bottom instead of the top. The
 * flexGrow of 0 in replies stops that row from taking height from the log, and minWidth 0 lets the
 * input shrink beside the send button.
 */
const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: Colors.BlackColor100 },
  lines: { flexGrow: 1, justifyContent: 'flex-end', padding: SizeScale.size16 },
  messages: { gap: SizeScale.size12 },
  replies: { flexGrow: 0, paddingVertical: SizeScale.size8, backgroundColor: Colors.BlackColor100 },
  reply: {
    justifyContent: 'center',
    minHeight: 44,
    marginStart: SizeScale.size12,
    paddingHorizontal: SizeScale.size16,
    borderWidth: 1,
    borderColor: Colors.LightBlueColor800,
    borderRadius: 22,
    backgroundColor: Colors.Defaultwhite,
  },
  replyText: { color: Colors.LightBlueColor800, fontFamily: Fonts.name.medium, fontSize: Fonts.size._16px },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    borderTopWidth: 1,
    borderColor: Colors.BlackColor300,
    backgroundColor: Colors.Defaultwhite,
  },
  input: {
    flex: 1,
    minWidth: 0,
    height: SizeScale.size56,
    paddingHorizontal: SizeScale.size16,
    ...textStyle('regular', 18, Colors.Defaultblack),
  },
  send: { width: 56, height: 56, alignItems: 'center', justifyContent: 'center' },
  sendIcon: { width: 28, height: 28 },
})
