/*
 * Draws the ribbons of the hotel pages: a notice for users whose role limits them to the hotel,
 * and the state of the current shift for those who may read it. The shift ribbon follows the
 * shared currentShift state and offers to open or close a shift to those with shifts.write.
 */
import { Lock } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { currentShift } from '../hotel-data.ts';
import { roleName } from '../roles/role-words.ts';
import { isAdmin, may, myRole } from './access.ts';
import './hotel-banner.css';

/**
 * Imported on a click, so the banner shows without the shift forms.
 */
const forms = () => import('../shifts/shift-forms.tsx');

function ShiftRibbon() {
  const state = currentShift.state.value;
  // Until the shift is known there is no button, as it could not tell opening from closing. The
  // ribbon stays empty while loading and gets text only on failure.
  if (state.status !== 'loaded') {
    return (
      <div class="hotel-ribbon">
        {state.status === 'failed' && lang('Could not load the shift.', 'Imeshindwa kupakia zamu.')}
      </div>
    );
  }
  // May be absent even when loaded, which means that no shift is open.
  const { shift } = state.data;
  const opened = formatDateTime(shift?.openedAt);
  return (
    <div class="hotel-ribbon" data-tone={shift ? 'success' : 'neutral'}>
      <span class="hotel-ribbon-light" />
      <span class="hotel-ribbon-text">
        {shift
          ? lang(`Shift open · opened ${opened}`, `Zamu iko wazi · tangu ${opened}`)
          : lang('No shift open', 'Hakuna zamu iliyo wazi')}
      </span>
      {may('shifts.write') && (
        <Button
          size="small"
          variant="link"
          onClick={async () =>
            void (shift ? (await forDialog(forms()))?.closeShift(shift) : (await forms()).openShift())
          }
        >
          {shift ? lang('Close shift', 'Funga zamu') : lang('Open shift', 'Fungua zamu')}
        </Button>
      )}
    </div>
  );
}

/**
 * An administrator who holds a hotel-only role does not get the notice.
 */
export function HotelBanner() {
  const role = myRole.value;
  return (
    <>
      {role?.hotelOnly && !isAdmin() && (
        <div class="hotel-ribbon">
          <Lock size={14} />
          <span class="hotel-ribbon-text">
            {lang('Signed in as ', 'Umeingia kama ')}
            <strong>{roleName(role)}</strong>
            {lang(
              '. Access limited to the Hotel module and the tabs your role allows.',
              '. Unaweza kutumia Hoteli pekee, katika sehemu ambazo jukumu lako linaruhusu.',
            )}
          </span>
        </div>
      )}
      {may('shifts.read') && <ShiftRibbon />}
    </>
  );
}
