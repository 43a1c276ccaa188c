/*
 * Joins the routes, desk actions and panels of this folder into the one feature that the back
 * end's list takes in. A new module here has no effect until its exports are added.
 */
import type { Feature } from '../../core/Feature.ts'
import { addToAddressBook, contactPanel, contactRoutes } from './contacts.ts'
import { contentRoutes, writePage } from './contentPages.ts'
import { helpRoutes, issuePanel } from './help.ts'
import { noticeRoutes, writeNotice } from './notices.ts'
import { planRoutes } from './plans.ts'
import { profileRoutes } from './profile.ts'
import { paperRoutes, reviewDocuments, reviewPanel } from './storedPapers.ts'
import { answerSupportChat, supportPanel, supportRoutes } from './supportChat.ts'

/**
 * The modules export arrays of routes, so `flat` turns the list of lists into the single list that
 * a feature needs.
 */
export const account: Feature = {
  title: 'Profile and support',
  routes: [
    profileRoutes,
    paperRoutes,
    planRoutes,
    contactRoutes,
    helpRoutes,
    noticeRoutes,
    contentRoutes,
    supportRoutes,
  ].flat(),
  actions: [reviewDocuments, writeNotice, writePage, addToAddressBook, answerSupportChat],
  panels: [reviewPanel, contactPanel, issuePanel, supportPanel],
}
