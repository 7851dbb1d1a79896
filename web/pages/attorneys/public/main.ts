/*
 * Starts the shop page, with language and history followed before it shows.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { ShopPage } from './shop-page.tsx';
import { followHistory, followLanguage } from './shop-state.ts';

startPublicPage(ShopPage, {
  beforeShowing() {
    followLanguage();
    followHistory();
  },
});
