/*
 * Keeps the customer's notices up to date and shows them behind a bell with an unread count. The
 * bell polls the shared notices resource, and each successful load compares the reply with the ids
 * seen so far and raises a system notice for what is new and unread. Opening the bell shows the
 * list at once, reloads it, marks the notices as read on the server and then waits for the drawer
 * to close. The seen ids and the open flag belong to the module, so they outlive a single
 * rendering.
 */
import { Bell as BellIcon } from 'lucide-preact';
import { dayAndTimeOf } from '#contract/calendar-day.ts';
import type { PortalNotice } from '#contract/customer-portal/session-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { createResource } from '#core/requests/resource.ts';
import { notificationsLocal } from '#core/surface/local-notifications.ts';
import { isPhoneShell } from '#core/surface/surface.ts';
import { usePolling } from '#core/time/polling.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { access, openMode } from '../frame/modes.ts';
import { isStaffView, portalByQuery } from '../session/visit.ts';

const REFRESH_MS = 60_000;
const LARGEST_NOTICE_ID = 2 ** 31 - 1;

const title = () => lang('Notifications', 'Arifa');
const permission = () => globalThis.Notification?.permission;
/**
 * Undefined until the first successful load. Notices already waiting by then are only recorded, so
 * opening the portal does not raise them all as system notices.
 */
let seenIds: Set<string> | undefined;

/** On a phone, a notice replaces an earlier one with the same number, so those of one moment differ by their place. */
async function raiseSystemNotice(
  { notificationId: tag, title: heading, body = '' }: PortalNotice,
  place: number,
): Promise<void> {
  const phone = isPhoneShell() && notificationsLocal();
  // The remainder keeps the number below 2,147,483,647, within a signed 32-bit integer. At
  // 1,700,000,000,000 ms, places 0 and 1 give 1,340,435,223 and 1,340,435,224.
  if (phone) await phone.schedule([{ id: (Date.now() + place) % LARGEST_NOTICE_ID, title: heading, body }]);
  else if (permission() === 'granted' && document.hidden) {
    new Notification(heading, { body, tag }).addEventListener('click', () => {
      focus();
      void openBell();
    });
  }
}

export const notices = createResource(async () => {
  const result = await portalByQuery.call('GET /portals/customer/notifications');
  if (!result.ok) return result;
  const { notifications = [] } = result.data;
  const fresh = notifications.filter(({ notificationId, read }) => !read && seenIds && !seenIds.has(notificationId));
  // Earlier ids are kept along with the new ones, so a notice that drops out of the reply and
  // comes back is not raised again.
  seenIds = new Set([...(seenIds ?? []), ...notifications.map(({ notificationId }) => notificationId)]);
  // Not awaited, so the list does not wait for system notices, and one that fails stops neither
  // the others nor the load.
  void Promise.allSettled(fresh.map(raiseSystemNotice));
  return result;
});

/** A time in UTC is converted; any other is shown as the server wrote it. */
const timeOf = ({ createdAt = '' }: PortalNotice) =>
  (createdAt.endsWith('Z') ? dayAndTimeOf(createdAt) : createdAt).slice(0, 16).replace('T', ' ');

function NoticeList({ onChosen }: { onChosen: () => void }) {
  // The browser's permission is not part of the resource. Setting a copy of the reply draws the
  // list again, so the button goes once the question is answered.
  const askForAlerts = () => Notification.requestPermission().then(() => notices.update((reply) => ({ ...reply })));
  return (
    <Loaded resource={notices}>
      {({ notifications = [] }) => (
        <>
          {permission() === 'default' && !isPhoneShell() && (
            <Button onClick={askForAlerts}>{lang('Turn on alerts', 'Washa arifa')}</Button>
          )}
          <ShortList most={Infinity} empty={lang('No notifications yet.', 'Bado hakuna arifa.')}>
            {notifications.map((notice) => (
              <Item
                key={notice.notificationId}
                title={notice.title}
                detail={dotted(notice.body, timeOf(notice))}
                trailing={!notice.read && <Badge tone="info">{lang('New', 'Mpya')}</Badge>}
                onClick={onChosen}
              />
            ))}
          </ShortList>
        </>
      )}
    </Loaded>
  );
}

let isListOpen = false;

/** The rows keep their "New" mark until the list is closed. */
export async function openBell(): Promise<void> {
  // A system notice can be pressed while the list stands open.
  if (isListOpen) return void notices.reload({ quietly: true });
  isListOpen = true;
  const closed = openDialog<boolean>((close) => (
    <Drawer title={title()} size="small">
      <NoticeList onChosen={() => close(true)} />
    </Drawer>
  ));
  const loaded = await notices.reload({ quietly: true });
  // Staff looking at a customer's portal must not use up the customer's unread marks.
  const marksRead = loaded.ok && loaded.data.unread && !isStaffView();
  const isMarked =
    marksRead &&
    (await portalByQuery.call('POST /portals/customer/notifications/read', { body: {}, keepalive: true })).ok;
  // Clears the count on the bell only; the rows' own read flags wait for the invalidate after
  // closing.
  if (isMarked) notices.update((reply) => ({ ...reply, unread: 0 }));
  const isChosen = await closed;
  isListOpen = false;
  if (isChosen && access.data?.offered.includes('attorneys') && (await mayLeaveForms())) openMode.value = 'attorneys';
  if (isMarked) notices.invalidate();
}

export function Bell() {
  usePolling(() => notices.reload({ quietly: true }), REFRESH_MS);
  const unread = notices.data?.unread ?? 0;
  return (
    <Button
      variant="ghost"
      icon={BellIcon}
      aria-label={dotted(title(), unread > 0 && String(unread))}
      onClick={() => void openBell()}
    >
      {unread > 0 && <Badge tone="danger">{unread}</Badge>}
    </Button>
  );
}
