/*
 * Lists the workspace's events, lets one be opened or deleted, and shows the deleted ones for
 * restoring or permanent removal. Opening sets the shared event selection, which the rows also
 * read to mark the active event. Deleting must clear that selection when it points at the deleted
 * event, before other data is read again. The writes go through runRequest, which is given the
 * request and the success words.
 */
import type { TrashedEvent } from '#contract/solvane/event-requests.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { TrashList } from '#widgets/trash-list.tsx';
import { eventData, eventList, selectedEventId, selectEvent, signed } from '../event-data.ts';
import { EVENT_WORDS } from '../words.ts';

/**
 * Asks first, naming the event by its title or, when that is empty, by its id. The request is
 * passed on as a function, so building it sends nothing.
 */
function deleteSolvaneEvent({ id, title }: FamilyEvent): Promise<boolean> {
  const message = lang(
    `Delete event "${title || id}"? It moves to Trash with all its guests, payments and data — you can restore it later.`,
    `Futa tukio "${title || id}"? Litahamishiwa kwenye Takataka pamoja na wageni, malipo na taarifa zote — unaweza kulirejesha baadaye.`,
  );
  // The selection is dropped before anything is read again, so that the deleted event is not asked for.
  const request = () =>
    writeInBulk(async () => {
      // The reply is returned from the bulk write as it came, so that a refused deletion reaches
      // runRequest as a failure.
      const deleted = await eventData.call('DELETE /solvane/events/:eventId', { params: { eventId: id } });
      // The selection is cleared after a successful deletion, and just when it is this very event:
      // deleting A while B is open leaves B open. A failed deletion leaves the selection alone.
      // The signal is peeked because this is a one-time check that should subscribe to nothing.
      if (deleted.ok && selectedEventId.peek() === id) selectEvent('');
      return deleted;
    });
  return runRequest({
    confirm: { message, danger: true },
    request,
    success: lang('Event moved to Trash', 'Tukio limehamishiwa kwenye Takataka'),
  });
}

/**
 * Reads the selection signal while rendering, so choosing another event moves the badge without
 * the list being fetched again. The selected row has the badge in place of the open button, but
 * can still be deleted. When names, date and venue give no text, a dash fills the detail.
 */
function EventRow({ event }: { event: FamilyEvent }) {
  return (
    <Item
      title={event.title || event.id}
      detail={dotted(event.coupleNames, formatCalendarDate(event.eventDate), event.venue) || '—'}
      trailing={
        <>
          {event.id === selectedEventId.value ? (
            <Badge tone="success">{lang('Active', 'Hai')}</Badge>
          ) : (
            <Button size="small" onClick={() => selectEvent(event.id)}>
              {WORDS.open()}
            </Button>
          )}
          <Button size="small" variant="danger" onClick={() => deleteSolvaneEvent(event)}>
            {WORDS.delete()}
          </Button>
        </>
      }
    />
  );
}

/**
 * Until the event list has data the card is drawn with no rows, and the button for a new event is
 * usable all the same.
 */
export function WorkspaceEvents() {
  const newEvent = <Button onClick={() => runPageAction('new-event')}>{EVENT_WORDS.newEvent()}</Button>;
  return (
    <Card title={lang('Events', 'Matukio')} actions={newEvent} flush>
      <ItemList>
        {eventList.data?.map((event) => (
          <EventRow key={event.id} event={event} />
        ))}
      </ItemList>
    </Card>
  );
}

/**
 * Takes no event props, so it can stand on a page that has no event. It must be rendered as a
 * component, because the source is read with a hook.
 */
export function EventTrash() {
  return (
    <TrashList<TrashedEvent>
      source={eventData.useList('GET /solvane/trash', 'entries')}
      rowKey={(entry) => entry.id}
      search={false}
      columns={[textColumn(lang('Event', 'Tukio'), (entry) => entry.title || entry.id, { strong: true })]}
      deletedAt={(entry) => entry.deletedAt}
      restore={({ id }) =>
        runRequest({
          // Restoring addresses the trash entry by the entry's own id and sends a signed body, as
          // emptying the trash does.
          request: () =>
            eventData.call('POST /solvane/trash/:trashId/restore', { params: { trashId: id }, body: signed({}) }),
          success: lang('Restored', 'Imerejeshwa'),
        })
      }
      purge={({ id }) =>
        runRequest({
          // Removes one entry for good. Unlike restoring, this request carries its id in the path
          // and no body.
          request: () => eventData.call('DELETE /solvane/trash/:trashId', { params: { trashId: id } }),
          success: lang('Permanently deleted', 'Imefutwa kabisa'),
        })
      }
      purgeAll={() =>
        runRequest({
          // One request empties the whole trash on the server, so entries are not purged one by
          // one from the rows on screen.
          request: () => eventData.call('POST /solvane/trash/empty', { body: signed({}) }),
          success: lang('Trash emptied', 'Takataka imemwagwa'),
        })
      }
      words={{
        purgeQuestion: lang(
          'Permanently delete this? It cannot be restored.',
          'Futa kitu hiki KABISA? Hakitarejeshwa.',
        ),
        purgeAllQuestion: lang(
          'Permanently delete EVERYTHING in the trash? This cannot be undone.',
          'Futa KABISA vitu vyote kwenye takataka? Hii haiwezi kutenduliwa.',
        ),
      }}
    />
  );
}
