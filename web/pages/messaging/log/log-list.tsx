/*
 * Shows the message log of every channel as a searchable list, with a warning and a retry when
 * part of it could not be read. Statuses come from two places: the row as it was loaded, and a
 * signal of later answers keyed by message id, which the status cell prefers. A check writes to
 * that signal, started either by the button or by a timer shortly after a read, so one badge
 * changes without loading the log again.
 */
import { signal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { openSmsHistory } from '#documents/sms-history.ts';
import { failedWith, messagingChecks } from '#features/messaging-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openComposeSmsModal } from '../frame/openers.ts';
import { statusBadge } from '../frame/status-badge.ts';
import { isPartial, lastRead, type ListedRow, logPages } from './log-pages.ts';
import { channelOf, type LogRow } from './message-log.ts';

/**
 * Counted from the moment the log was read, not from when a row appears.
 */
const RECHECK_AFTER_MS = 3000;

/** What the gateway has said since the log was loaded, by message id. */
const checkedStatuses = signal<Record<string, string | undefined>>({});

/**
 * Stores the answer under the message id, which redraws the cells that read the signal. With
 * `silent` neither success nor failure raises a toast; the timer uses this, as nobody pressed
 * anything.
 */
async function refreshSmsStatus(messageId: string, { silent = false } = {}): Promise<void> {
  const result = await messagingChecks.call('POST /bulk-sms/messages/:messageId/check-status', {
    params: { messageId },
  });
  if (result.ok && result.data.message) {
    const { message, deliveryReport } = result.data;
    checkedStatuses.value = { ...checkedStatuses.value, [messageId]: message.status };
    // The toast prefers the delivery report's word, while the badge gets the status of the message
    // itself, so the two may differ.
    const word = deliveryReport?.status || message.status || 'unknown';
    if (!silent)
      toast(
        `${WORDS.status()}: ${statusBadge(word).label}`,
        ['sent', 'delivered'].includes(word) ? 'success' : 'error',
      );
  } else if (!silent) {
    const wording = failedWith({
      opening: lang('Could not check status: ', 'Imeshindwa kuangalia hali: '),
      unreachable: lang('Network error checking status', 'Hitilafu ya mtandao wakati wa kuangalia hali'),
    });
    // A reply can succeed and still carry no message. It is recast as a failure with empty data so
    // that the same wording covers it.
    toast(failureText(result.ok ? { ...result, ok: false, data: {} } : result, wording), 'error');
  }
}

function StatusCell({ row }: { row: LogRow }) {
  const { messageId = '' } = row;
  // A message that was never checked, or whose check named no status, falls back to the status of
  // its row.
  const status = checkedStatuses.value[messageId] ?? row.status;
  const { label, tone } = statusBadge(status);
  // Without a message id there is nothing to ask the gateway about, so no button is offered.
  const isWaiting = messageId !== '' && ['queued', 'pending'].includes(status?.toLowerCase() ?? '');

  // Only the rows on screen shortly after a load ask again by themselves.
  useEffect(() => {
    // If the log was read at 10,000 ms and the row appears at 11,200, the wait is 1,800 ms. A row
    // that first appears at 14,000 gets -1,000 and does not ask, so scrolling through old rows
    // sends no burst of requests.
    const wait = lastRead() + RECHECK_AFTER_MS - Date.now();
    // Goes by the loaded status and not the checked one, and by `queued` alone; a pending row has
    // just the button.
    if (!messageId || row.status?.toLowerCase() !== 'queued' || wait < 0) return undefined;
    const timer = setTimeout(() => void refreshSmsStatus(messageId, { silent: true }), wait);
    // Drops the timer when the row leaves the screen or is replaced by a new object. As the effect
    // hangs on the row object, an answer that changes only the badge does not start another round.
    return () => clearTimeout(timer);
  }, [row]);

  return (
    <Row wrap={false}>
      <Badge tone={tone}>{label}</Badge>
      {isWaiting && (
        <Button
          size="small"
          title={lang(
            `Check delivery status from ${row.provider ?? 'NextSMS'}`,
            'Angalia hali ya ujumbe kwa mtoa huduma',
          )}
          onClick={() => refreshSmsStatus(messageId)}
        >
          {lang('Refresh', 'Onyesha upya')}
        </Button>
      )}
    </Row>
  );
}

const recipientOf = (row: LogRow) => formatPhone(row.recipientPhone) || row.recipientEmail || '—';

/**
 * Only an SMS row with a phone number links to the history; a WhatsApp row shows its number as
 * plain text.
 */
function recipientCell(row: LogRow) {
  const { recipientPhone: phone } = row;
  if (!phone || channelOf(row) !== 'sms') return recipientOf(row);
  return (
    <div>
      <Button variant="link" onClick={() => void openSmsHistory(phone)}>
        {formatPhone(phone)}
      </Button>
    </div>
  );
}

/**
 * The search text holds a phone number in three forms: formatted, as stored, and with a leading
 * 255 turned into 0. So 255712000000 is also found by typing 0712000000.
 */
export function View() {
  useFresh(logPages, 5000);
  return (
    <Screen
      id="tab-logs"
      title={lang('SMS Log', 'Kumbukumbu za SMS')}
      mainAction={{ label: lang('Compose SMS', 'Andika SMS'), run: openComposeSmsModal }}
    >
      {isPartial.value && (
        <Notice
          tone="warning"
          actions={
            <Button size="small" onClick={() => logPages.invalidate()}>
              {WORDS.retry()}
            </Button>
          }
        >
          {lang('Part of the log could not be loaded.', 'Sehemu ya kumbukumbu haikupakiwa.')}
        </Notice>
      )}
      <RecordList<ListedRow>
        source={logPages}
        rowKey={(row) => row.key}
        searchText={(row) =>
          [
            recipientOf(row),
            row.recipientPhone,
            row.recipientPhone?.replace(/^255/, '0'),
            row.templateKey,
            row.status,
          ].join(' ')
        }
        empty={lang('No message logs yet.', 'Bado hakuna kumbukumbu za jumbe.')}
        failed={lang('Failed to load logs', 'Imeshindwa kupakia kumbukumbu')}
        filters={[
          {
            label: lang('Channel', 'Njia'),
            all: lang('All channels', 'Njia zote'),
            options: [
              { value: 'sms', label: 'SMS' },
              { value: 'whatsapp', label: 'WhatsApp' },
              { value: 'email', label: WORDS.email() },
            ],
            value: channelOf,
            name: 'channel',
          },
        ]}
        columns={[
          dateColumn(WORDS.date(), (row) => row.createdAt || row.sentAt, { withTime: true, phone: 'double' }),
          textColumn(lang('Channel', 'Njia'), (row) => channelOf(row).toUpperCase()),
          {
            header: lang('Recipient', 'Mpokeaji'),
            value: recipientOf,
            cell: recipientCell,
            isStateless: true,
            phone: 'title',
          },
          textColumn(lang('Template', 'Kiolezo'), (row) => row.templateKey, { phone: 'hidden' }),
          textColumn(lang('Provider', 'Mtoa huduma'), (row) => row.provider, { phone: 'hidden' }),
          {
            header: WORDS.status(),
            value: (row) => row.status,
            // Rendered as a component and not called as a function, because the cell holds an
            // effect and needs a lifetime of its own for each row.
            cell: (row) => <StatusCell row={row} />,
            isStateless: true,
            phone: 'status',
          },
        ]}
      />
    </Screen>
  );
}
