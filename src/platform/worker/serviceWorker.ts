import '#/platform/standIns'

import './builds'
import './notifications'
