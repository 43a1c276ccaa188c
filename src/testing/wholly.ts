/** For tests: all of an element is in view. The browser's share of one that is may come out as 0.9999998. */
export const WHOLLY = { ratio: 0.9999 }
