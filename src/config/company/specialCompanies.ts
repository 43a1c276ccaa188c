/** The ids of companies with special rules for which there is no field in the configuration. */
export const specialCompanies = {
  /** The company of the test edition, where a tester can sign in with the id of any user. */
  test: '2',
  /** The phone keeps the company's record when the introduction opens, and when the driver deletes his account. */
  keepsCompany: '11',
  /** The company has its own pictures for taxis and rentals. */
  ownPictures: '66',
  /** The logos of the credit cards stand beside the names of the payment gateways. */
  cardMarks: '115',
  /** The company pays its drivers by bank code, so the driver picks his bank from a list. */
  bankCodes: '311',
  /** The pictures of taxis, rentals and the street pickup show the company's brand. */
  brandPictures: '641',
} as const
