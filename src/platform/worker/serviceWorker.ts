import './builds'
import './notifications'
