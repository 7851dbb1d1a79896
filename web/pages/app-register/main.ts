/*
 * Starts the public page with the sign-up component as content.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { SignUpPage } from './sign-up-page.tsx';

startPublicPage(SignUpPage);
