import edition from 'edition'
import { RunSettings } from '#/base/BuildSettings'
import { device } from '#/platform/device'
import type { Edition } from './Edition'
import type { EditionRecord } from './EditionRecord'
import { formEditionRecord } from './formEditionRecord'

const { config }: Edition = edition

/** The settings of the running edition. They never change while the application runs. */
export const EditionConfig: EditionRecord = formEditionRecord(config, RunSettings, device.os)
