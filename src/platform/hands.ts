export { areHandsFree } from 'phone-views'
