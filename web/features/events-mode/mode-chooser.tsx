/*
 * Asks in a dialog which mode to work in and hands the answer to `goToMode`. Each mode is a tile,
 * and pressing one closes the dialog with that mode's id.
 */
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Tile } from '#ui/display/card.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { currentMode, EVENTS_MODES, goToMode } from './events-mode.tsx';

function Chooser({ onChoose }: { onChoose: (id: string) => void }) {
  useEffect(() => {
    // The buttons come in document order, which is that of `EVENTS_MODES`, so the index fits as
    // long as each tile renders exactly one button. On an SMS page it is 1, and the second tile
    // gets the focus.
    const cards = document.querySelectorAll<HTMLElement>('#eventsModes button');
    cards[EVENTS_MODES.indexOf(currentMode())]?.focus({ preventScroll: true });
  }, []);
  return (
    <Dialog
      title={lang('What would you like to work on?', 'Unataka kufanya kazi gani leo?')}
      description={lang(
        'Pick a mode. You can switch any time from the top of the page.',
        'Chagua hali. Unaweza kubadilisha wakati wowote kutoka juu ya ukurasa.',
      )}
    >
      <Stack>
        <Row>
          <img src="/assets/solvane-icon-192.png" alt="" width={32} height={32} />
          <strong>Vexla Events</strong>
        </Row>
        <Grid id="eventsModes">
          {EVENTS_MODES.map(({ id, icon, name, description }) => (
            <Tile
              key={id}
              title={name()}
              icon={icon}
              tone="accent"
              description={description()}
              badge={`${lang('Open', 'Fungua')} →`}
              onClick={() => onChoose(id)}
            />
          ))}
        </Grid>
      </Stack>
    </Dialog>
  );
}

/** Closing the question keeps the page that is open. */
export async function showChooser(): Promise<void> {
  // A dialog closed without a choice falls back to the current mode's id, which is stored without
  // any navigation, so the question counts as answered.
  goToMode((await openDialog<string>((close) => <Chooser onChoose={close} />)) ?? currentMode().id);
}
