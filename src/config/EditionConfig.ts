export const EditionConfig: { readonly defaultCountryCode?: string } = { defaultCountryCode: 'US' }
