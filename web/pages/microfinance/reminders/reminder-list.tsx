/*
 * Lists the reminders that were sent and lets a user with the 'follow_arrears' permission send
 * those that are due. The list is one module-level resource, which `View` both refreshes and hands
 * to the table. Sending goes through the shared channel dialog, which passes the chosen channel to
 * the request.
 */
import { Send } from 'lucide-preact';
import type { Reminder } from '#contract/microfinance/loans/collection.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { asWords, channels, statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { mfCan } from '../access.ts';
import { lendingData } from '../lending-data.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';
import { askChannelAndSend } from './ask-channel.tsx';

const reminders = lendingData.list('GET /mf/reminders', 'reminders?');

/**
 * A reminder without a type is treated as '', so the checks below always have a string to work on.
 */
function typeLook({ reminderType = '' }: Reminder): BadgeLook {
  // Built on each call and not once for the module, so the labels follow the current language.
  const labels: Partial<Record<string, string>> = {
    upcoming: lang('Upcoming', 'Linakaribia'),
    due_today: lang('Due today', 'Leo'),
    overdue: lang('Overdue', 'Limechelewa'),
  };
  // A type without a label of its own is worded from its raw name. The tone looks for 'overdue'
  // anywhere in the type, so a longer name that contains it is also marked as danger, while
  // 'due_today' stays info.
  return {
    label: labels[reminderType] ?? asWords(reminderType),
    tone: reminderType.includes('overdue') ? 'danger' : 'info',
  };
}

function sendDueReminders() {
  return askChannelAndSend({
    title: lang('Send Due Reminders', 'Tuma Arifa za Malipo'),
    submitLabel: lang('Send Reminders', 'Tuma Arifa'),
    send: (channel) => lendingData.call('POST /mf/reminders/send-dues', { body: { channel } }),
    // The number comes from the server's answer, not from the rows in the list.
    success: ({ dispatched }) => lang(`${counted(dispatched, 'reminder')} sent!`, `Arifa ${dispatched} zimetumwa!`),
  });
}

export function View() {
  useFresh(reminders);
  // The phone layout gets the short label; the dialog that opens has the full title in either
  // case.
  const send = {
    label: isPhoneLayout.value ? WORDS.send() : lang('Send Due Reminders', 'Tuma Arifa za Malipo'),
    icon: Send,
    // `void` drops the promise, so the action does not wait for the dialog.
    run: () => void sendDueReminders(),
  };
  // The send action becomes `false` without the permission. Rows are keyed by their id, or by
  // phone number and sending time when the id is empty.
  return (
    <Screen
      title={lang('Reminders (SMS/WhatsApp)', 'Arifa (SMS/WhatsApp)')}
      mainAction={mfCan('follow_arrears') && send}
    >
      <RecordList<Reminder>
        id="reminders-table"
        source={reminders}
        rowKey={({ reminderId, phoneNumber, sentAt }) => reminderId || `${phoneNumber} ${sentAt}`}
        columns={[
          badgeColumn(WORDS.type(), typeLook, { phone: 'status' }),
          textColumn(LOAN_WORDS.channel(), (one) => channels.label(one.channel), { phone: 'hidden' }),
          phoneColumn((one) => one.phoneNumber, { phone: 'title' }),
          textColumn(lang('Message', 'Ujumbe'), (one) => one.message, { phone: 'wide' }),
          badgeColumn(WORDS.status(), (one) => statusLook(one.status)),
          dateColumn(lang('Sent', 'Iliyotumwa'), (one) => one.sentAt, { withTime: true, phone: 'double' }),
        ]}
        empty={lang('No reminders have been sent yet.', 'Bado hakuna arifa zilizotumwa.')}
      />
    </Screen>
  );
}
