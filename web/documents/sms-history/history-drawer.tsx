/*
 * Opens a drawer with the SMS history of one number, which can be narrowed, searched, switched to
 * another number and downloaded as CSV. The chosen number and the typed filters are held as
 * signals in HistoryDrawer and passed down to the parts. A change of number or dates asks the
 * server again, whereas state and text are applied by MessageList to the messages already held.
 * NumberSearch changes the number, and the lead bar, the list and the download all follow it.
 */
import { useSignal } from '@preact/signals';
import { Download } from 'lucide-preact';
import {
  type DeliveryState,
  type SmsFilters,
  type SmsHistory,
  summariseMessages,
} from '#contract/documents/sms-history.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { addressOf } from '#core/requests/call.ts';
import type { Result } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { downloadAuthenticatedFile } from '#core/session/authenticated-links.ts';
import { companyData } from '#core/session/company-data.ts';
import { tenantId } from '#core/session/session-store.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { fieldsOf } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { LeadBar } from './lead-bar.tsx';
import { leadView } from './lead-view-slot.ts';
import { stateLooks } from './message-card.tsx';
import { MessageList } from './message-list.tsx';
import { NumberSearch } from './number-search.tsx';
import './history-drawer.css';

/**
 * The most messages asked for in one load. Filtering by state or text and paging work within
 * these, so older ones come into reach by narrowing the dates.
 */
const MOST_MESSAGES = 500;
/**
 * Sets the order of the choices in the status filter; their labels come from stateLooks, so filter
 * and cards use the same words.
 */
const STATES: DeliveryState[] = ['delivered', 'failed', 'sent', 'pending', 'simulated'];

/**
 * Takes only the dates from the filters, since state and text are applied after loading.
 */
async function loadHistory(phone: string, { from, to }: SmsFilters): Promise<Result<SmsHistory>> {
  const query = { limit: MOST_MESSAGES, from, to };
  const reply = await companyData.call('GET /bulk-sms/recipients/:phone/history', { params: { phone }, query });
  if (!reply.ok) return reply;
  const { messages, summary } = reply.data;
  // A reply that succeeded but holds no messages is turned into a failure, so that the drawer
  // shows its error text and MessageList can count on having a list.
  if (!messages) return { ok: false, status: reply.status, data: { error: 'incomplete_reply' } };
  // Where the server sends no summary it is counted from the messages received, and then covers no
  // more than those.
  return { ...reply, data: { messages, summary: summary ?? summariseMessages(messages) } };
}

/**
 * Passes on all four filters, unlike loadHistory, so state and text narrow the file on the
 * server's side. A failed download ends in a toast and does not reject, which lets the button call
 * this without handling errors.
 */
async function downloadHistory(phone: string, filters: SmsFilters): Promise<void> {
  const address = addressOf('GET /bulk-sms/reports/recipients/:phone', {
    params: { phone },
    query: { tenantId: tenantId(), format: 'csv', ...filters },
  });
  await downloadAuthenticatedFile(address, `sms-history-${phone}.csv`, { serverNames: true }).catch(() =>
    toast(lang('Could not download the history.', 'Imeshindwa kupakua historia.'), 'error'),
  );
}

function HistoryDrawer({ firstPhone, contactName }: { firstPhone: string; contactName: string | undefined }) {
  // Starts at the number the drawer was opened for and moves with the search, while firstPhone
  // stays as it was for comparison.
  const phone = useSignal(firstPhone);
  const typed = useSignal<SmsFilters>({ from: '', to: '', state: '', query: '' });
  const { from, to, state, query } = fieldsOf(typed);
  // Widens the chosen days to full UTC days, both ends included: 2024-05-01 in both fields runs
  // from 00:00:00.000Z to 23:59:59.999Z of that day. An empty date stays an empty string, with no
  // time attached to it.
  const filters: SmsFilters = {
    from: typed.value.from && `${typed.value.from}T00:00:00.000Z`,
    to: typed.value.to && `${typed.value.to}T23:59:59.999Z`,
    state: typed.value.state,
    query: typed.value.query.trim(),
  };
  // A new resource for each number and window: a late reply to an earlier one has nowhere to land.
  const history = useResource(() => loadHistory(phone.value, filters), [phone.value, filters.from, filters.to]);
  // The contact's name belongs to the first number only. It drops out once another number is
  // chosen and returns when the first is chosen again.
  const subtitle = dotted(phone.value === firstPhone && contactName, formatPhone(phone.value));
  const stateOptions = STATES.map((value) => ({ value, label: stateLooks()[value].label }));

  return (
    <Drawer
      title={lang('SMS history', 'Historia ya SMS')}
      description={<span id="vxSmsHistorySubtitle">{subtitle}</span>}
      size="large"
      actions={
        <Button size="small" icon={Download} onClick={() => downloadHistory(phone.value, filters)}>
          CSV
        </Button>
      }
    >
      <NumberSearch phone={phone.value} onChoose={(next) => (phone.value = next)} />
      {leadView.value && <LeadBar phone={phone.value} view={leadView.value} />}
      <div class="sms-filters">
        <DateField id="vxSmsFrom" field={from} label={lang('From', 'Kuanzia')} />
        <DateField id="vxSmsTo" field={to} label={lang('To', 'Hadi')} />
        <SelectField
          id="vxSmsState"
          field={state}
          label={WORDS.status()}
          options={[{ value: '', label: lang('All', 'Zote') }, ...stateOptions]}
        />
        <TextField id="vxSmsQuery" field={query} label={lang('Containing', 'Zenye maneno')} />
      </div>
      <Stack id="vxSmsHistoryBody" gap="small">
        <Loaded resource={history} failed={lang('Could not load SMS history.', 'Imeshindwa kupakia historia ya SMS.')}>
          {(loaded) => <MessageList history={loaded} filters={filters} />}
        </Loaded>
      </Stack>
    </Drawer>
  );
}

export function showSmsHistory(phone: string, contactName?: string): Promise<void> {
  return openDialog(() => <HistoryDrawer firstPhone={phone} contactName={contactName} />);
}
