/*
 * Shows the rooms as cards and reloads them in the background while the screen is open. The
 * reloaded data feeds both the cards and the time of the last refresh. Choosing a card opens the
 * room's drawer, but only those who may write rooms get that handler; for others RoomCards
 * receives undefined and disables its buttons.
 */
import { computed } from '@preact/signals';
import { BedDouble } from 'lucide-preact';
import type { Room } from '#contract/hotel/rooms.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { usePolling } from '#core/time/polling.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { MainButton } from '#ui/screen/screen-actions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { may } from '../frame/access.ts';
import { actionButton } from '../frame/hotel-actions.ts';
import { tabLabel } from '../frame/sections.ts';
import { rooms } from '../hotel-data.ts';
import { RoomCards } from './room-cards.tsx';

const REFRESH_MS = 30_000;

/**
 * Reading `rooms.data` ties the time to the data: a new date is made when the data changes, not at
 * each render. Before the first load the value is undefined, which leaves out the description.
 */
const refreshedAt = computed(() => rooms.data && new Date());

/**
 * The drawer's module is fetched when a card is chosen, so merely viewing the board does not load
 * it.
 */
const openRoom = async (room: Room) => void (await forDialog(import('./room-forms.tsx')))?.openRoomDrawer(room);

export function View() {
  // The one action is used twice: as the screen's main action and, when there are no rooms, as the
  // button in the empty state. If it is missing, both are left out.
  const addRoom = actionButton('new-room');
  useFresh(rooms);
  usePolling(() => rooms.reload({ quietly: true }), REFRESH_MS);
  return (
    <Screen
      id="tab-rooms"
      title={tabLabel('rooms')}
      description={
        refreshedAt.value && `${lang('Last refresh: ', 'Imesasishwa: ')}${formatDateTime(refreshedAt.value)}`
      }
      mainAction={addRoom}
    >
      <Loaded resource={rooms}>
        {(all) =>
          all.length > 0 ? (
            <RoomCards rooms={all} onChoose={may('rooms.write') ? openRoom : undefined} />
          ) : (
            <EmptyState icon={BedDouble} action={addRoom && <MainButton action={addRoom} repeated />}>
              {lang('No rooms yet — add one to get started.', 'Bado hakuna vyumba — ongeza kimoja ili kuanza.')}
            </EmptyState>
          )
        }
      </Loaded>
    </Screen>
  );
}
