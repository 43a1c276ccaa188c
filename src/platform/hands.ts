export { areHandsFree, isTouching } from 'phone-views'
