export { CoverContext, isCovered, onCoverChange, setCovered } from 'phone-views'
