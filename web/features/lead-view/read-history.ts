/*
 * Gathers a person's logged activities, text messages and e-mail deliveries into one list. Each
 * source maps its rows to history items inside a Result, so a failed read stays a value and does
 * not stop the others. readHistory chooses the sources by what is known of the person, reads them
 * side by side, then folds and sorts what arrived.
 */
import { deliveryState } from '#contract/documents/sms-history.ts';
import { inOrder } from '#contract/in-order.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { activityTypes, crmData, textOfActivity, typeOfActivity } from '../crm-data.ts';
import { fold, type HistoryItem, type ShownPerson } from './history.ts';

async function loggedActivities(leadId: string): Promise<Result<HistoryItem[]>> {
  // The request names no lead, so the filter picks this lead's activities out of the rows that
  // come back.
  return mapResult(await crmData.rows('GET /crm/activities', 'activities?'), (activities) =>
    activities
      .filter((activity) => activity.leadId === leadId)
      .map((activity) => {
        const kind = typeOfActivity(activity);
        return {
          kind,
          at: activity.createdAt ?? '',
          title: textOfActivity(activity) || '—',
          sub: activityTypes.label(kind),
          body: activity.note,
        };
      }),
  );
}

async function sentTexts(phone: string): Promise<Result<HistoryItem[]>> {
  const history = await crmData.rows('GET /bulk-sms/recipients/:phone/history', 'messages?', {
    params: { phone },
    query: { limit: 500 },
  });
  // A body of 61 characters gets a title of its first 60 and an ellipsis, while one of exactly 60
  // is kept whole.
  return mapResult(history, (messages) =>
    messages.map((message) => ({
      kind: 'sms',
      at: message.createdAt,
      title: message.body.length > 60 ? `${message.body.slice(0, 60)}…` : message.body,
      sub: 'SMS',
      body: message.body,
      bad: deliveryState(message) === 'failed',
      delivery: true,
    })),
  );
}

async function sentMails(email: string): Promise<Result<HistoryItem[]>> {
  // One delivery can name several recipients, parted by commas or blanks. Whole addresses are
  // compared in lower case, so one that merely contains the other does not match.
  return mapResult(await crmData.rows('GET /notifications', 'deliveries?'), (deliveries) =>
    deliveries
      .filter(({ recipientEmail }) =>
        recipientEmail
          ?.toLowerCase()
          .split(/[,\s]+/)
          .includes(email.toLowerCase()),
      )
      .map((mail) => ({
        kind: 'email',
        at: mail.createdAt ?? mail.sentAt ?? mail.dispatchedAt ?? '',
        title: mail.renderedSubject || WORDS.email(),
        sub: WORDS.email(),
        bad: mail.status === 'failed',
        delivery: true,
      })),
  );
}

/** Newest first. It fails only when no source could be read. */
export async function readHistory({
  kind,
  id,
  email,
  phone,
}: ShownPerson): Promise<Result<{ items: HistoryItem[]; isPartial: boolean }>> {
  const digits = normalizePhone(phone);
  const sources = await Promise.all([
    ...(kind === 'lead' && id ? [loggedActivities(id)] : []),
    ...(digits ? [sentTexts(digits)] : []),
    ...(email ? [sentMails(email)] : []),
  ]);
  const failures = sources.filter((source) => !source.ok);
  // When nothing is known to search by, there are no sources and no failures, and the result is an
  // empty success. Of three sources, one failure gives a partial list, and three give the first
  // failure.
  if (failures[0] && failures.length === sources.length) return failures[0];
  const items = fold(sources.flatMap((source) => (source.ok ? source.data : [])));
  return succeed({
    items: items.toSorted((first, second) => inOrder(second.at, first.at)),
    isPartial: failures.length > 0,
  });
}
