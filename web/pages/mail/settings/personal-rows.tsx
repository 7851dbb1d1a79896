/*
 * Renders the personal rows: adding an account, language, theme, client area and signing out.
 * Signing out takes two steps: its row opens a confirmation sheet, and the button there logs out
 * at the server before it ends the session here.
 */
import { ExternalLink, Globe, LogOut, Moon, Plus, Sun } from 'lucide-preact';
import { lang, toggleLang } from '#core/language.ts';
import { theme } from '#shell/top-bar/appearance.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item } from '#ui/display/item-list.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { addAccountLabel, openExternalSheet } from '../accounts/external-sheet.tsx';
import { openSheet } from '../frame/sheets.ts';
import { openSso, showHosting } from '../services/hosting.ts';
import { mailCall } from '../session/mail-call.ts';
import { endMailSession } from '../session/mail-session.ts';

/**
 * A function, not a constant, so that the text is looked up in the current language at each use.
 */
const signOutLabel = () => lang('Sign out', 'Toka');

/** The session ends on this device whatever the server answers. */
async function signOut(): Promise<void> {
  // Has to come before the session ends here, because mailCall reads the token for its header and
  // endMailSession forgets it. The result is ignored, and the signal limits the wait to five
  // seconds.
  await mailCall('POST /mail/auth/logout', { body: {}, signal: AbortSignal.timeout(5000) });
  endMailSession('signed-out');
}

function askToSignOut(): void {
  const footer = (
    <>
      <CancelButton />
      <Button id="confirmSignOut" variant="danger" icon={LogOut} onClick={signOut}>
        {signOutLabel()}
      </Button>
    </>
  );
  // The promise is dropped since nothing here waits for the sheet: its confirm button calls
  // signOut directly.
  void openSheet(() => (
    <Dialog size="small" title={lang('Sign out of Vexla Mail?', 'Toka kwenye Vexla Mail?')} footer={footer}>
      {lang(
        'Your mail is removed from this device. It stays on the server.',
        'Barua zako zitaondolewa kwenye kifaa hiki. Zitabaki kwenye seva.',
      )}
    </Dialog>
  ));
}

export const clientAreaLabel = () => lang('Client area', 'Eneo la mteja');

/** The rows that Settings and the phone's More sheet share. */
export function PersonalRows() {
  // Sets the icon, the badge and the click, which chooses the opposite: dark shows the moon and
  // switches to light. Any value but 'dark' counts as light.
  const isDark = theme.value === 'dark';
  return (
    <>
      <Item title={addAccountLabel()} leading={<IconBox icon={Plus} />} onClick={() => openExternalSheet()} />
      <Item
        title={lang('Language', 'Lugha')}
        leading={<IconBox icon={Globe} />}
        trailing={<Badge>{lang('English', 'Kiswahili')}</Badge>}
        onClick={toggleLang}
      />
      <Item
        title={lang('Theme', 'Mandhari')}
        leading={<IconBox icon={isDark ? Moon : Sun} />}
        trailing={<Badge>{isDark ? lang('Dark', 'Meusi') : lang('Light', 'Meupe')}</Badge>}
        onClick={() => theme.choose(isDark ? 'light' : 'dark')}
      />
      {showHosting() && (
        <Item
          title={clientAreaLabel()}
          leading={<IconBox icon={ExternalLink} />}
          onClick={() => openSso('clientarea')}
        />
      )}
      <Item title={signOutLabel()} leading={<IconBox icon={LogOut} tone="danger" />} onClick={askToSignOut} />
    </>
  );
}
