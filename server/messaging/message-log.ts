/*
 * Reads deliveries and SMS out of the shared records table as one log, for daily sums and for
 * searchable pages. Both queries start from LOG, which ties them to one index and one tenant. A
 * page is built in two steps: conditions from the search, the walls and the private groups select
 * the positions, then the records at those positions are loaded, brought to one shape by listed
 * and veiled for the member.
 */
import type { SmsMessage } from '#contract/documents/sms-history.ts';
import type { Delivery, DeliverySum } from '#contract/messaging/notification-requests.ts';
import type { PageFacts } from '#contract/requests.ts';
import { searchWords } from '#contract/search-text.ts';
import { closedRecords } from '#server/ledger/walls.ts';
import { veiled } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { RequestParts } from '#server/platform/route.ts';
import type { Stored } from '#server/platform/store/collection.ts';
import { defineTables } from '#server/platform/store/database.ts';
import { anyOf, type Condition, pagingOf, spelledIn } from '#server/platform/store/query.ts';
import { deliveries } from './deliveries.ts';
import { type Origin, withoutClosed } from './private-messages.ts';
import { smsMessages } from './text-messages.ts';

/** An SMS that was made from a template is among the deliveries already. */
const IS_LISTED = `collection IN ('${deliveries.name}', '${smsMessages.name}')
  AND (collection = '${deliveries.name}' OR data ->> '$.templateKey' IS NULL)`;

/**
 * These expressions are used both to build the index and in the queries. SQLite uses an indexed
 * expression only where a query spells it the same way, so change them here and not in one place
 * alone.
 */
const SENT_AT = `data ->> '$.createdAt'`;
const CHANNEL = `iif(collection = '${smsMessages.name}', 'sms', data ->> '$.channel')`;
const STATUS = `data ->> '$.status'`;
const SEGMENTS = `iif(collection = '${smsMessages.name}', ifnull(data ->> '$.segmentCount', 1), 1)`;

defineTables(`CREATE INDEX IF NOT EXISTS message_log
  ON records (tenant_id, trashed, ${[SENT_AT, CHANNEL, STATUS, SEGMENTS].join(', ')}) WHERE ${IS_LISTED}`);

/**
 * INDEXED BY makes SQLite fail a statement that cannot use this index, where it would otherwise
 * pick a slower plan. The IS_LISTED condition has to stay, since the index covers only such rows.
 * The tenant is the first bound value of any query built on this.
 */
const LOG = `records INDEXED BY message_log WHERE ${IS_LISTED} AND tenant_id = ? AND trashed = 0`;

/** How many messages went out on each day, by channel and status. */
export function messageSums({ db, tenantId }: MemberContext): DeliverySum[] {
  // Days are cut three hours ahead of UTC: a message stored at 22:30Z counts for the next day. An
  // SMS without a segment count adds 1, as does a message of any other channel.
  return db.all(
    `WITH sent AS MATERIALIZED (
       SELECT date(${SENT_AT}, '+3 hours') AS createdAt, ${CHANNEL} AS channel, ${STATUS} AS status, ${SEGMENTS} AS segments
       FROM ${LOG})
     SELECT createdAt, channel, status, count(*) AS count, total(segments) AS segmentCount FROM sent GROUP BY 1, 2, 3`,
    tenantId,
  );
}

const NUMBERS = `concat_ws(' ', data ->> '$.recipientPhone', data ->> '$.recipientPhoneNumber', data ->> '$.recipientEmail')`;
const WORDS = `lower(concat_ws(' ', data ->> '$.recipientEmail', data ->> '$.templateKey', ${STATUS}))`;

/** A phone number is found however it is spaced, with the country's digits or without. */
function withWord(spellings: readonly string[]): Condition {
  const [digits = ''] = spellings;
  // Numbers are stored with the country's digits, so a leading 0 would never match: 0754 is
  // searched as 754, which is found in 255754000111. Words that are not all digits skip this test.
  const inNumbers = /^\d+$/.test(digits) ? spelledIn(NUMBERS, [digits.replace(/^0/, '')]) : [];
  return anyOf([...spelledIn(WORDS, spellings), ...inNumbers]);
}

/** Whether a message is about one of these records. */
const IS_ABOUT = `EXISTS (
  SELECT 1 FROM json_each(iif(json_type(data, '$.aboutId') = 'array', data -> '$.aboutId', json_array(data ->> '$.aboutId'))) AS about
  WHERE about.value IN (SELECT value FROM json_each(?)))`;

/** A wall hides an SMS, and of any other message whom it went to. */
function outsideWalls(context: MemberContext, text: string | undefined): Condition[] {
  const closed = [...closedRecords(context)];
  // Without a search only SMS about a walled record are left out, and other messages stay listed.
  // With one, every message about such a record goes, since a match would reveal its recipient.
  const hidden = text ? IS_ABOUT : `(collection = '${smsMessages.name}' AND ${IS_ABOUT})`;
  return closed.length === 0 ? [] : [[`NOT ${hidden}`, JSON.stringify(closed)]];
}

type Listed = Stored<Delivery & Origin & { deliveryId: string }>;

/**
 * Gives an SMS the fields of a delivery, with its messageId serving as deliveryId too. Its body is
 * left behind, and messageGroup must be carried over because the veil decides by it.
 */
function listed({ collection, data }: { collection: string; data: string }): Listed {
  if (collection === deliveries.name) return JSON.parse(data);
  const { recipientPhoneNumber, provider, ...sms }: Stored<SmsMessage> = JSON.parse(data);
  const { messageId, messageGroup, status, createdAt, updatedAt, tenantId } = sms;
  const sender = { recipientPhone: recipientPhoneNumber, provider: provider?.displayName ?? 'NextSMS', channel: 'sms' };
  return { deliveryId: messageId, messageId, messageGroup, status, ...sender, createdAt, updatedAt, tenantId };
}

/** One page of the messages of every channel, newest first. */
export function pageOfLog(
  context: MemberContext,
  query: RequestParts<string>['query'],
): PageFacts & { deliveries: Delivery[] } {
  const { db, tenantId } = context;
  const text = query.search?.trim();
  const tests: Condition[] = [
    ...(query.channel ? [[`${CHANNEL} = ?`, query.channel] satisfies Condition] : []),
    ...searchWords(text).map(withWord),
    ...outsideWalls(context, text),
    ...(text ? [withoutClosed(context)] : []),
  ];
  const matching = [LOG, ...tests.map(([sql]) => sql)].join(' AND ');
  // The tenant comes first, for the placeholder in LOG; each condition's values then follow in the
  // same order as its SQL was joined. Reordering one list without the other binds values to the
  // wrong placeholders.
  const values = [tenantId, ...tests.flatMap(([, ...own]) => own)];
  const { limit, offset } = pagingOf(query);
  // Fetches positions only, so the full records are read for just the rows shown. Position breaks
  // ties between equal times, which keeps pages from overlapping. A limit of -1 means no limit in
  // SQLite.
  const placesOf = (most: number, after: number) =>
    db
      .all<{ position: number }>(
        `SELECT position FROM ${matching} ORDER BY ${SENT_AT} DESC, position DESC LIMIT ? OFFSET ?`,
        ...values,
        most,
        after,
      )
      .map(({ position }) => position);
  // With a text, each message is looked through once, both for the page and for the total.
  const all = text ? placesOf(-1, 0) : undefined;
  const count = () => db.first<{ count: number }>(`SELECT count(*) AS count FROM ${matching}`, ...values)?.count;
  // The key from json_each is the place in the array, so ordering by it keeps newest first through
  // the join.
  const found = db.all<{ collection: string; data: string }>(
    'SELECT collection, data FROM json_each(?) AS shown JOIN records ON position = shown.value ORDER BY shown.key',
    JSON.stringify(all ? all.slice(offset, offset + limit) : placesOf(limit, offset)),
  );
  // The count query runs only when there was no search; otherwise the list of positions already
  // gives the total.
  return { deliveries: veiled(context, deliveries, found.map(listed)), total: all?.length ?? count(), offset };
}
