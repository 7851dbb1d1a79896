/*
 * Starts the sign-in page, which forwards a visitor who already has a session before it shows
 * itself.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { pinProductFromNativeAppId } from './login-product.ts';
import { forwardIfSignedIn } from './sign-in-flow.ts';
import { SignInPage } from './sign-in-page.tsx';

// Not awaited: the product is a signal, so the page can start now and follow a later answer.
void pinProductFromNativeAppId();
startPublicPage(SignInPage, { beforeShowing: forwardIfSignedIn });
