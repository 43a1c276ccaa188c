import { askService } from '#/platform/http'
import type { CardClient } from './CardClient'

function newField(label: string, type: string, flex: string): HTMLInputElement {
  const field = Object.assign(document.createElement('input'), { type, placeholder: label, ariaLabel: label })
  field.inputMode = 'numeric'
  field.style.cssText = `flex: ${flex}; min-width: 0; border: 0; outline: 0; padding: 0; font: 16px sans-serif`
  return field
}

/** Takes the place of the gateway's client when the application runs against the local back end. */
export function localClient(address: string, key: string): CardClient {
  const ask = async <Reply extends object>(path: string, body: object) =>
    (await askService(address + path, { key, ...body })).json<Reply>()
  let readCard = () => ({ number: '', expiry: '', cvc: '' })
  return {
    mountCardField(element, onChange) {
      const fields = [
        // The widths of the other two leave just enough room for the whole number on a small phone.
        newField('Card number', 'text', '1'),
        newField('MM/YY', 'text', '0 0 56px'),
        newField('CVC', 'password', '0 0 40px'),
      ]
      readCard = () => {
        const [number = '', expiry = '', cvc = ''] = fields.map(({ value }) => value.replace(/\D/g, ''))
        return { number, expiry, cvc }
      }
      const row = document.createElement('div')
      row.style.cssText = 'display: flex; gap: 8px; direction: ltr'
      row.oninput = () => {
        const { number, expiry, cvc } = readCard()
        onChange(number.length >= 13 && expiry.length === 4 && cvc.length >= 3)
      }
      row.append(...fields)
      element.append(row)
      return () => {
        for (const field of fields) field.value = ''
        row.remove()
      }
    },
    async confirmSetupIntent(client_secret, billing, onTaken) {
      const { id } = await ask<{ id: string }>('payment_methods', { billing, card: readCard() })
      onTaken()
      return ask('setup_intents', { client_secret, payment_method: id })
    },
    confirmPayment: (client_secret, { returnUrl }) =>
      ask('payment_intents', { client_secret, return_url: returnUrl }),
    retrievePayment: client_secret => ask('payment_intents', { client_secret }),
  }
}
