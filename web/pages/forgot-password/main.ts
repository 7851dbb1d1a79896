/*
 * Chooses the page when it loads: a missing or empty token leads to the request form.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { ChoosePassword, resetToken } from './choose-password.tsx';
import { RequestLink } from './request-link.tsx';

startPublicPage(resetToken() ? ChoosePassword : RequestLink);
