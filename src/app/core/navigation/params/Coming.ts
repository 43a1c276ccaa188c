/** Routes whose screens are still to be built. A new screen's route leaves this list and gets its params. */
export type Coming<Name extends string> = { [Route in Name]: object | undefined }
