/*
 * Tells portal visitors what is new, on request and by push. Notices are not stored: noticesOf
 * rebuilds them from invoices, payments, published case records and staff replies, and each takes
 * the id of its source record. Those ids are the link to the state that is kept, readNoticeIds on
 * the visitor and pushedIds on the device. The routes compare against the first list, and the due
 * work against the second.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { startOfDay } from '#contract/calendar-day.ts';
import type { PortalNotice } from '#contract/customer-portal/session-requests.ts';
import { longText, requiredName } from '#contract/field-shapes.ts';
import { threadComments } from '#server/attorneys/cases/activities-area.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { invoicesOf } from './invoices-area.ts';
import { isFromFirm, publishedTo, threadsOf } from './published-cases.ts';
import { customerPortal, isStaffView, personOf, type Visitor, visitors } from './visitors.ts';

const { portalRoute } = customerPortal;
/**
 * The cap also bounds the id lists saved on visitors and devices, since both are taken from the
 * capped result.
 */
const MOST_NOTICES = 50;

const devices = defineCollection<
  { deviceId: string; visitorId: string; sealedToken: string; pushedIds: string[] },
  'deviceId'
>({
  name: 'portal-devices',
  module: 'portals',
  noun: 'device',
  idField: 'deviceId',
  inBackups: false,
});

/**
 * A record without a date gets an empty createdAt, which sorts after the dated ones in the
 * newest-first list.
 */
const notice = (notificationId: string, title: string, body: string | undefined, createdAt = '') => ({
  notificationId,
  title,
  body,
  createdAt,
});

/** Notices are told from the records themselves, so one that is withdrawn takes its notice with it. */
function noticesOf(context: TenantContext, visitor: Visitor): PortalNotice[] {
  const person = personOf(context, visitor);
  const published = publishedTo(context, person);
  // Replies are looked up by these thread ids, so a staff comment outside the visitor's
  // conversations makes no notice.
  const threadIds = threadsOf(published).map(({ threadId }) => threadId);
  const ofMoney = invoicesOf(context, person).flatMap(
    ({ invoiceId, referenceNumber, currencyCode, totalAmount, createdAt, payments }) => {
      const money = (amount: number) => `${currencyCode} ${amount.toLocaleString('en-US')}`;
      return [
        notice(
          invoiceId,
          inBoth([`Invoice ${referenceNumber}`, `Ankara ${referenceNumber}`]),
          money(totalAmount),
          createdAt,
        ),
        ...payments.map(({ paymentId, amount, paymentDate }) => {
          // A payment is dated by day, so its start of day can fall before the invoice was
          // created. For an invoice raised at 09:30 and paid the same day, the later time, 09:30,
          // is used, and the payment does not sort as older than its invoice.
          const paidAt = startOfDay(paymentDate.slice(0, 10));
          return notice(
            paymentId,
            inBoth([`Payment received for ${referenceNumber}`, `Malipo ya ${referenceNumber} yamepokelewa`]),
            money(amount),
            paidAt > createdAt ? paidAt : createdAt,
          );
        }),
      ];
    },
  );
  // Sorting comes before the cut, so the oldest notices are the ones dropped. A document edited
  // later moves up by its updatedAt but keeps its id, and so stays read.
  return [
    ...ofMoney,
    ...published.documents
      .filter(isFromFirm)
      .map(({ documentId, title, updatedAt }) =>
        notice(documentId, inBoth(['A document was shared with you', 'Umetumiwa hati']), title, updatedAt),
      ),
    ...published.activities.map(({ activityId, purpose, updatedAt }) =>
      notice(activityId, inBoth(['New update on your case', 'Taarifa mpya ya shauri lako']), purpose, updatedAt),
    ),
    ...published.hearingReports.map(({ reportId, summary, publishedAt }) =>
      notice(reportId, inBoth(['New proceeding report', 'Ripoti mpya ya kikao']), summary, publishedAt),
    ),
    ...published.reports.map(({ reportId, publishedAt }) =>
      notice(
        reportId,
        inBoth(['Your progress report is ready', 'Ripoti yako ya maendeleo iko tayari']),
        undefined,
        publishedAt,
      ),
    ),
    ...threadComments
      .list(context, { activityId: { in: threadIds }, authorKind: 'staff' })
      .filter(({ ofFormerClient }) => !ofFormerClient)
      .map(({ commentId, authorName, body, createdAt }) =>
        notice(commentId, inBoth([`${authorName} replied`, `${authorName} amejibu`]), body, createdAt),
      ),
  ]
    .toSorted((first, second) => second.createdAt.localeCompare(first.createdAt))
    .slice(0, MOST_NOTICES);
}

const idsOf = (notices: PortalNotice[]) => notices.map(({ notificationId }) => notificationId);

function pushNewNotices(context: TenantContext): void {
  for (const { deviceId, visitorId, pushedIds } of devices.list(context)) {
    const notices = noticesOf(context, visitors.get(context, visitorId));
    const fresh = notices.filter(({ notificationId }) => !pushedIds.includes(notificationId));
    for (const { title, body = '' } of fresh)
      context.outbox.send({ channel: 'push', to: deviceId, subject: title, text: body });
    // The whole current list replaces the old one, which keeps it within the cap. With a and b
    // already pushed and c new, c alone is sent and c, a, b are saved. Without saving, the next
    // run would send c again.
    if (fresh.length > 0) devices.update(context, deviceId, { pushedIds: idsOf(notices) });
  }
}

const device = v.object({ deviceId: requiredName() });

export const portalNoticesArea = defineArea({
  modules: [],
  dueWork: [pushNewNotices],
  routes: [
    portalRoute('GET /portals/customer/notifications', (context) => {
      const { readNoticeIds = [] } = context.subject;
      const notifications = noticesOf(context, context.subject).map((row) => ({
        ...row,
        read: readNoticeIds.includes(row.notificationId),
      }));
      return { notifications, unread: notifications.filter(({ read }) => !read).length };
    }),
    portalRoute('POST /portals/customer/notifications/read', (context) => {
      // Staff viewing as the client get the same answer, but the client's notices stay unread.
      if (!isStaffView(context))
        visitors.update(context, context.subject.visitorId, {
          readNoticeIds: idsOf(noticesOf(context, context.subject)),
        });
      return { ok: true };
    }),
    portalRoute(
      'POST /portals/customer/devices',
      { body: v.object({ ...device.entries, pushToken: longText }) },
      (context) => {
        if (isStaffView(context))
          refuse(403, 'read_only', [
            'You are viewing as the client, so this device is not registered.',
            'Anayetazama kama mteja hasajili kifaa.',
          ]);
        const { deviceId, pushToken } = context.body;
        // A device that registers again is replaced whole, so its id moves to the present visitor
        // with the new token.
        if (devices.find(context, deviceId)) devices.remove(context, deviceId);
        // Notices that exist at registration count as pushed, so a new device is not flooded with
        // old news.
        const pushedIds = idsOf(noticesOf(context, context.subject));
        devices.insert(context, {
          deviceId,
          pushedIds,
          visitorId: context.subject.visitorId,
          sealedToken: context.secrets.seal(pushToken),
        });
        return { ok: true };
      },
    ),
    portalRoute('POST /portals/customer/devices/remove', { body: device }, (context) => {
      const { deviceId } = context.body;
      // A device of another visitor is left in place, and the answer is the same either way.
      if (devices.find(context, deviceId)?.visitorId === context.subject.visitorId) devices.remove(context, deviceId);
      return { ok: true };
    }),
  ],
});
