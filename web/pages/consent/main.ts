/*
 * Starts the privacy request page as a public page.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { PrivacyRequestPage } from './privacy-request-page.tsx';

startPublicPage(PrivacyRequestPage);
