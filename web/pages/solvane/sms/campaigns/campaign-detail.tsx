/*
 * Shows one campaign in a dialog, with its message, its recipients and the actions that its status
 * allows. While the campaign is sending, the dialog polls by announcing a change, which makes both
 * its own data and the list behind it read again. Actions go to the server through runRequest or
 * hand over to another screen, and resending switches the same dialog to the campaign named in the
 * reply.
 */
import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import type { Campaign, CampaignRecipient } from '#contract/solvane/bulk.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { announceChanges } from '#core/requests/changes.ts';
import type { Result } from '#core/requests/request.ts';
import { usePolling } from '#core/time/polling.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { badgeColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { bulkData, download, signed } from '../bulk-data.ts';
import { EMPTY_DRAFT } from '../compose/draft.ts';
import { openCompose } from '../page-actions.ts';
import { BULK_WORDS, bulkErrors, contactName, refusals } from '../words.ts';
import { campaignLine, deleteCampaign, isWaiting } from './campaign-rows.tsx';
import { outcomeLabel, recipientOutcome, sendStatuses } from './delivery-words.ts';
import '../bulk-sms.css';

/**
 * Polling runs at this pace, three seconds, just while the status is sending.
 */
const WHILE_SENDING_MS = 3000;

/**
 * Rebuilt at each render from the latest campaign and rows, so the offered actions follow the
 * status. An entry that does not apply is false instead of an action.
 */
function campaignActions(campaign: Campaign, rows: CampaignRecipient[], show: (id: string) => void, close: () => void) {
  const { id, status, audience = {} } = campaign;
  const request = { params: { id }, body: signed({}) };
  const act = (send: () => Promise<Result>, success = lang('Sending…', 'Inatumwa…')) =>
    runRequest({ request: send, success, failure: refusals() });
  // A failed campaign qualifies even when no row says so, and one failed or undelivered recipient
  // is enough in a campaign with any other status.
  const hasFailures =
    status === 'failed' || rows.some((row) => ['failed', 'undelivered'].includes(recipientOutcome(row).key));

  // The reply carries the id of the campaign to look at next, and the dialog moves there before
  // the reply goes back to runRequest. A refused request leaves the dialog where it is.
  async function resend() {
    const reply = await bulkData.call('POST /solvane/bulk/campaigns/:id/resend-failed', request);
    if (reply.ok) show(reply.data.id);
    return reply;
  }

  // Closes this dialog first, then opens the compose form filled from this campaign.
  function reuse() {
    close();
    // Without contact ids this is an empty set, so no names are collected.
    const chosen = new Set(audience.contactIds);
    // Names are taken just for contacts picked one by one, not for those reached in another way.
    // With contact ids [a] and rows for a and b, the result holds a's name alone.
    const named = rows.flatMap((row) =>
      row.contactId && chosen.has(row.contactId) ? [[row.contactId, contactName(row)]] : [],
    );
    // Order matters: the empty draft gives defaults, the stored audience replaces them, and the
    // fields after it convert what the form holds differently. Phones become one per line, and a
    // number mode other than "all" becomes "one".
    return openCompose({
      ...EMPTY_DRAFT,
      ...audience,
      contactNames: Object.fromEntries(named),
      phones: audience.phones?.join('\n') ?? '',
      numberMode: audience.numberMode === 'all' ? 'all' : 'one',
      body: campaign.body,
    });
  }

  return [
    isWaiting(campaign) && {
      label: BULK_WORDS.sendNow(),
      run: () => act(() => bulkData.call('POST /solvane/bulk/campaigns/:id/send', request)),
    },
    hasFailures && { label: lang('Resend to failed', 'Tuma tena zilizoshindwa'), run: () => act(resend) },
    { label: lang('Reuse', 'Tumia tena'), run: reuse },
    ['scheduled', 'sending'].includes(status) && {
      label: lang('Cancel sending', 'Ghairi kutuma'),
      run: () =>
        act(() => bulkData.call('POST /solvane/bulk/campaigns/:id/cancel', request), sendStatuses.label('cancelled')),
    },
    {
      label: WORDS.export(),
      // The file name uses the first eight characters of the id, so abcdefgh-1234 gives
      // campaign-abcdefgh.csv.
      run: () =>
        download(
          bulkData.call('GET /solvane/bulk/campaigns/:id/export', { params: { id }, as: 'file' }),
          `campaign-${id.slice(0, 8)}.csv`,
        ),
    },
    status !== 'sending' && {
      label: WORDS.delete(),
      danger: true,
      // A deletion that did not go through leaves the dialog open. After a successful one the
      // dialog closes before the campaigns section is shown, since its campaign is gone.
      async run() {
        if (!(await deleteCampaign(campaign))) return;
        close();
        showSection('campaigns');
      },
    },
  ];
}

/**
 * Filters and badges both use the worked-out outcome of a row, not its raw status, so a tab's
 * count agrees with the badges under it.
 */
function RecipientList({ rows }: { rows: CampaignRecipient[] }) {
  const keyOf = (row: CampaignRecipient) => recipientOutcome(row).key;
  // Tabs exist just for outcomes that occur, in the order they first appear. Three rows with one
  // outcome give a single tab whose label ends in (3).
  const options = Array.from(Map.groupBy(rows, keyOf), ([value, same]) => ({
    value,
    label: `${outcomeLabel(value)} (${same.length})`,
  }));
  return (
    <RecordList<CampaignRecipient>
      source={rows}
      rowKey={(row) => row.phone}
      pageSize={10}
      filters={[{ label: WORDS.status(), all: lang('All', 'Wote'), options, value: keyOf, tabs: true }]}
      columns={[
        textColumn(WORDS.name(), contactName, { strong: true }),
        phoneColumn((row) => row.phone, {
          phone: 'wide',
          // A note on the outcome comes first. The provider's state is a fallback for failed rows
          // alone, so other rows without a note show no detail.
          detail: (row) => recipientOutcome(row).note ?? (row.status === 'failed' ? row.providerState : ''),
        }),
        badgeColumn(WORDS.status(), (row) => recipientOutcome(row).badge),
      ]}
      empty={lang('Nobody was texted.', 'Hakuna aliyetumiwa.')}
    />
  );
}

type Status = Campaign['status'];

function CampaignDetail({
  firstId,
  listedStatus,
  close,
}: {
  firstId: string;
  listedStatus: Status;
  close: () => void;
}) {
  // Held as state because resending replaces the campaign inside the open dialog. The changed id
  // asks for other data, and as the key of the recipient list it also resets that list's filter
  // and page.
  const id = useSignal(firstId);
  const detail = bulkData.useResource('GET /solvane/bulk/campaigns/:id', { params: { id: id.value } });
  const { campaign, recipients = [] } = detail.data ?? {};
  const { label, tone } = sendStatuses.look(campaign?.status);
  // The list behind the dialog follows too.
  const readAgain = () => announceChanges('/solvane/bulk/campaigns');
  // False in place of an interval stands for no polling, so the reads end once a loaded status is
  // no longer sending.
  usePolling(readAgain, campaign?.status === 'sending' && WHILE_SENDING_MS);
  // Remembers the status last announced, starting with the one the opener had on its list. It is a
  // ref because changing it should not redraw the dialog.
  const listed = useRef(listedStatus);
  useEffect(() => {
    // Nothing is announced before the campaign has loaded or while the status is the one already
    // known. If the list said scheduled and the detail says sent, one announcement brings the list
    // up to date.
    if (!campaign || campaign.status === listed.current) return;
    // Stored before announcing, so the reread that follows finds the status known and does not
    // announce it again.
    listed.current = campaign.status;
    readAgain();
  }, [campaign?.status]);
  return (
    <Dialog
      title={campaign?.name || BULK_WORDS.campaigns()}
      description={campaign && campaignLine(campaign)}
      size="large"
      actions={campaign && <Badge tone={tone}>{label}</Badge>}
      footer={
        campaign && (
          <ActionButtons
            size="medium"
            inline={isPhoneLayout.value ? 1 : 2}
            actions={campaignActions(campaign, recipients, (next) => (id.value = next), close)}
          />
        )
      }
    >
      <Loaded resource={detail}>
        {({ campaign: { body, errorCode } }) => (
          <Stack>
            {errorCode && <Notice tone="danger">{bulkErrors.label(errorCode)}</Notice>}
            <p class="sms-bubble">{body}</p>
            <RecipientList key={id.value} rows={recipients} />
          </Stack>
        )}
      </Loaded>
    </Dialog>
  );
}

/**
 * The caller passes the status it currently shows, which lets the dialog notice that the list is
 * out of date. The dialog's promise is dropped, as there is no result to wait for.
 */
export function showCampaign(id: string, listedStatus: Status): void {
  void openDialog((close) => <CampaignDetail firstId={id} listedStatus={listedStatus} close={close} />);
}
