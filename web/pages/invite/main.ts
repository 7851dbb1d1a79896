/*
 * Starts the invitation page as a public page.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { InvitePage } from './invite-page.tsx';

startPublicPage(InvitePage);
