/** The companies that get what no configuration tells, by their ids. */
export const specialCompanies = {
  /** That of the test edition, where a tester signs in by a user's id. */
  test: '2',
  /** Its build has the company before the landing screen, and keeps it when an account is deleted. */
  keepsCompany: '11',
  /** Has pictures of its own for taxis and rentals. */
  ownPictures: '66',
  /** Wants the marks of the card schemes beside the names of its gateways. */
  cardMarks: '115',
  /** Pays by the code of the bank that the driver picks from its list. */
  bankCodes: '311',
  /** Shows its brand on taxis, rentals and the street pickup. */
  brandPictures: '641',
} as const
