import { calendarDay } from '#contract/calendar-day.ts';
import type { Delivery, DeliverySum } from '#contract/messaging/notification-requests.ts';
import { sumBy } from '#contract/money.ts';
import type { PageFacts } from '#contract/requests.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { RequestParts } from '#server/platform/route.ts';
import { pagingOf } from '#server/platform/store/query.ts';
import { deliveries } from './deliveries.ts';
import { smsInSight, smsMessages } from './text-messages.ts';

/** An SMS that was made from a template is among the deliveries already. */
const WITHOUT_TEMPLATE = { templateKey: { in: [null] } };

/** How many messages went out on each day, by channel and status. */
export function messageSums(context: MemberContext): DeliverySum[] {
  const sent = [
    ...deliveries
      .listFields(context, ['createdAt', 'channel', 'status'])
      .map((message) => ({ ...message, segmentCount: 1 })),
    ...smsMessages
      .listFields(context, ['createdAt', 'status', 'segmentCount'], WITHOUT_TEMPLATE)
      .map((message) => ({ ...message, channel: 'sms', segmentCount: message.segmentCount ?? 1 })),
  ].map((message) => ({ ...message, createdAt: calendarDay(message.createdAt) }));
  const alike = Map.groupBy(sent, ({ createdAt, channel, status }) => [createdAt, channel, status].join());
  return [...alike.values()].flatMap((own) =>
    own.slice(0, 1).map((first) => ({
      ...first,
      count: own.length,
      segmentCount: sumBy(own, ({ segmentCount }) => segmentCount),
    })),
  );
}

function textOf({ recipientPhone = '', recipientEmail, templateKey, status }: Delivery): string {
  const phones = [recipientPhone, recipientPhone.replace(/^255/, '0')];
  return [...phones, recipientEmail, templateKey, status].join(' ').toLowerCase();
}

/** One page of the messages of every channel, newest first. A phone number is found however it is spaced. */
export function pageOfLog(
  context: MemberContext,
  query: RequestParts<string>['query'],
): PageFacts & { deliveries: Delivery[] } {
  const texts = smsInSight(context, WITHOUT_TEMPLATE).map(
    ({ messageId, recipientPhoneNumber, status, createdAt, provider }): Delivery => ({
      messageId,
      recipientPhone: recipientPhoneNumber,
      status,
      createdAt,
      provider: provider?.displayName ?? 'NextSMS',
      channel: 'sms',
    }),
  );
  const typed = query.search?.trim().toLowerCase() ?? '';
  const text = /^[+\d\s-]+$/.test(typed) ? typed.replaceAll(/\D/g, '') : typed;
  const found = [...listInView(context, deliveries), ...texts]
    .filter((message) => (!query.channel || message.channel === query.channel) && textOf(message).includes(text))
    .toSorted((one, other) => (other.createdAt ?? '').localeCompare(one.createdAt ?? ''));
  const { limit, offset } = pagingOf(query);
  return { deliveries: found.slice(offset, offset + limit), total: found.length, offset };
}
