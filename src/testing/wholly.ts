/** For tests: an element is wholly in view. The browser may report 0.9999998 for it instead of 1. */
export const WHOLLY = { ratio: 0.9999 }
