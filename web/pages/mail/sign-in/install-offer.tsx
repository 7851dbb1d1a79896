/*
 * Offers to install the mail web app, by a button on the sign-in card or by a link whose hash is
 * #install. Both ways end in offerInstall, and the words and icon for the button are kept here
 * too.
 */
import { Download, Share } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { installKind } from '#core/web-app/install.ts';
import { offerInstall } from '#shell/surface/install-offer.ts';
import { Button } from '#ui/actions/button.tsx';
import { isInShell } from '../shell/mail-shell.ts';

const LINK_DELAY_MS = 800;

let isOffered = false;

export const canOfferInstall = () => !isInShell() && !['installed', 'unsupported'].includes(installKind());

/** Answers a link to `/mail/#install`, once for a page. */
export function offerInstallIfLinked(): void {
  if (isOffered || location.hash.toLowerCase() !== '#install') return;
  // Set before the timer starts, so a second call during the delay cannot queue another offer. It
  // lasts until the page is loaded again.
  isOffered = true;
  setTimeout(() => void offerInstall('mail'), LINK_DELAY_MS);
}

export function InstallButton() {
  return (
    <Button
      id="mailInstallBtn"
      icon={installKind() === 'ios-share' ? Share : Download}
      onClick={() => offerInstall('mail')}
    >
      {lang('Install Vexla Mail', 'Sakinisha Vexla Mail')}
    </Button>
  );
}

export const installHint = () =>
  lang(
    'Opens in its own window, straight from your home screen.',
    'Hufunguka kwenye dirisha lake, kutoka skrini yako ya mwanzo.',
  );
