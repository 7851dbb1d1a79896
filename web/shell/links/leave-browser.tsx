/*
 * Asks a question before a browser sign-out and turns the pressed button into a yes or no.
 * Installing counts as a no, so that choice ends the sign-out and starts the install offer
 * instead.
 */
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { offerInstall } from '../surface/install-offer.ts';

/** Signing in takes the installed app, so whoever signs out of a browser is told the way back in first. */
export async function maySignOutOfBrowser(): Promise<boolean> {
  const choice = await openDialog<'leave' | 'install'>((close) => (
    <Dialog
      size="small"
      title={lang('You cannot sign in again here', 'Hutaweza kuingia tena hapa')}
      footer={
        <>
          <Button onClick={() => close('leave')}>{lang('Sign out anyway', 'Toka hata hivyo')}</Button>
          <Button variant="primary" onClick={() => close('install')}>
            {lang('Install the app', 'Sakinisha app')}
          </Button>
        </>
      }
    >
      {lang(
        'Signing in works only in the installed app, not in this browser. Install Vexla on this device first.',
        'Kuingia kunawezekana kwenye app iliyosakinishwa tu, si kwenye kivinjari hiki. Sakinisha kwanza Vexla kwenye kifaa hiki.',
      )}
    </Dialog>
  ));
  // Not awaited: the answer is already false for this choice, so the caller need not wait for the
  // install offer to end.
  if (choice === 'install') void offerInstall();
  // Whatever is not 'leave' keeps the session.
  return choice === 'leave';
}
