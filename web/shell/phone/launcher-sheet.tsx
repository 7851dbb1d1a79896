/*
 * Opens a dialog holding the app tiles and the quick setup pill, which is handed the dialog's
 * close function to call when it is opened.
 */
import { lang } from '#core/language.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { QuickSetupPill } from '../pills/sidebar-pills.tsx';
import { AppTiles } from './app-tiles.tsx';

export function openLauncherSheet(): Promise<void> {
  return openDialog((close) => (
    <Dialog title={lang('Apps', 'Programu')}>
      <Stack>
        <AppTiles />
        <QuickSetupPill onOpen={close} />
      </Stack>
    </Dialog>
  ));
}
