/*
 * Shows one SMS campaign in a dialog with its message, audience and delivery figures, and lets the
 * user delete, edit or execute it. CampaignDetail finds the campaign in the shared smsCampaigns
 * list by id and hands it to Summary for display and to Buttons for the actions. Execute and
 * remove both give a boolean, and the dialog closes only on true. Before executing, the audience
 * groups and settings are loaded so that the question can tell what will be sent.
 */
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { audienceGroups } from '#features/audience/audience-groups.ts';
import { failedWith, messagingData } from '#features/messaging-data.ts';
import { notificationSettings } from '#features/notification-settings.ts';
import { groupsLine, sendingLine } from '#features/sms-compose/campaign-dialog.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { statusBadge } from '../frame/status-badge.ts';
import { openCampaignEditor } from './campaign-editor.tsx';
import { audienceName, type Campaign, campaignName, deliveryRate, smsCampaigns } from './campaigns.ts';
import '#features/message-preview.css';

/**
 * Starts the sending after a confirmation. False covers every way of not starting it, including a
 * preparation that was broken off, and keeps the dialog open.
 */
async function execute(campaign: Campaign): Promise<boolean> {
  // Both loads finish before the question is put together. Only the groups' result is used
  // directly below, and it may be a failed one.
  const read = await forDialog(Promise.all([audienceGroups.load(), notificationSettings.load()]));
  if (!read) return false;
  const [groups] = read;
  const { groupKeys = [], body } = campaign;
  const question =
    campaign.status === 'scheduled'
      ? lang('Execute this scheduled campaign immediately?', 'Tuma kampeni hii iliyopangwa sasa hivi?')
      : lang('Execute this campaign now?', 'Tuma kampeni hii sasa?');
  // Takes the place of the sending line when that cannot be worked out.
  const unknown = lang('The SMS credits it needs are not known.', 'Salio la SMS linalohitajika halijulikani.');
  // False parts are filtered out and the rest become paragraphs. If the groups failed to load, the
  // question is followed only by the line about unknown credits; if they loaded but the campaign
  // has no body, the groups line stands between the two. Neither case blocks the sending, so the
  // user decides with what is known.
  return runRequest({
    confirm: [question, groups.ok && groupsLine(groupKeys), groups.ok && body ? sendingLine(groupKeys, body) : unknown]
      .filter(Boolean)
      .join('\n\n'),
    request: () => messagingData.call('POST /bulk-sms/campaigns/:campaignId/execute', { params: campaign }),
    success: lang('Campaign execution started', 'Utumaji wa kampeni umeanza'),
    failure: failedWith(),
  });
}

/**
 * Has the same signature as execute, which lets Buttons wrap either of them in closing.
 */
function remove(campaign: Campaign): Promise<boolean> {
  return runRequest({
    confirm: {
      danger: true,
      message: lang(
        'Are you sure you want to delete this campaign? This cannot be undone.',
        'Una uhakika unataka kufuta kampeni hii? Hatua hii haiwezi kutenduliwa.',
      ),
    },
    request: () => messagingData.call('DELETE /bulk-sms/campaigns/:campaignId', { params: campaign, bare: true }),
    success: lang('Campaign deleted', 'Kampeni imefutwa'),
    failure: failedWith(),
  });
}

/**
 * Delete is offered for every status, while editing and executing are only for a campaign that has
 * not gone out.
 */
function Buttons({ campaign, close }: { campaign: Campaign; close: () => void }) {
  // Builds a click handler that closes the dialog once the action gives true. After a refusal or
  // an error it stays open, with the campaign still in view.
  const closing = (action: typeof execute) => async () => (await action(campaign)) && close();
  // A missing status counts as draft. A failed campaign is included, so it can be corrected and
  // executed again.
  const isUnsent = ['draft', 'scheduled', 'failed'].includes(campaign.status ?? 'draft');
  return (
    <>
      <Button variant="danger" busyLabel={lang('Deleting...', 'Inafuta...')} onClick={closing(remove)}>
        {WORDS.delete()}
      </Button>
      {isUnsent && <Button onClick={() => void openCampaignEditor({ editing: campaign })}>{WORDS.edit()}</Button>}
      {isUnsent && (
        <Button variant="primary" busyLabel={lang('Executing...', 'Inatuma...')} onClick={closing(execute)}>
          {campaign.status === 'scheduled'
            ? lang('Execute Now', 'Tuma Sasa')
            : lang('Execute Campaign', 'Tuma Kampeni')}
        </Button>
      )}
    </>
  );
}

/**
 * Figures that are missing read as 0, apart from the skipped count: its row is left out when
 * undefined, yet a count of 0 is shown. The scheduled row appears only when there is a date.
 */
function Summary({ campaign }: { campaign: Campaign }) {
  const { label, tone } = statusBadge(campaign.status);
  return (
    <Stack>
      {campaign.failureReason && <Notice tone="danger">{campaign.failureReason}</Notice>}
      {campaign.body && <p class="message-preview">{campaign.body}</p>}
      <Facts
        facts={[
          { label: WORDS.status(), value: <Badge tone={tone}>{label}</Badge> },
          { label: lang('Sender ID', 'Jina la mtumaji'), value: campaign.senderId },
          { label: lang('Created', 'Imeundwa'), value: formatDateTime(campaign.createdAt) },
          Boolean(campaign.scheduledFor) && {
            label: lang('Scheduled for', 'Imepangwa'),
            value: formatDateTime(campaign.scheduledFor),
          },
          { label: lang('Audience', 'Walengwa'), value: audienceName(campaign), wide: true },
          { label: lang('Recipients', 'Wapokeaji'), value: formatNumber(campaign.estimatedRecipients ?? 0) },
          {
            label: lang('Delivered', 'Zimefika'),
            value: `${formatNumber(campaign.deliveredCount ?? 0)} (${deliveryRate(campaign)}%)`,
          },
          campaign.skippedCount !== undefined && {
            label: lang('Skipped', 'Zimerukwa'),
            value: formatNumber(campaign.skippedCount),
          },
          { label: lang('Failed', 'Zimeshindwa'), value: formatNumber(campaign.failedCount ?? 0) },
        ]}
      />
    </Stack>
  );
}

function CampaignDetail({ campaignId, close }: { campaignId: string; close: () => void }) {
  useFresh(audienceGroups);
  // Searched on each render, so the dialog follows changes to the list. If the campaign
  // disappears, the buttons go with it and the body says that it no longer exists. That text sits
  // inside Loaded, so it is not shown merely because the list has yet to arrive.
  const campaign = smsCampaigns.data?.find((listed) => listed.campaignId === campaignId);
  return (
    <Dialog
      title={campaign ? campaignName(campaign) : lang('Campaign', 'Kampeni')}
      footer={campaign && <Buttons campaign={campaign} close={close} />}
    >
      <Loaded resource={smsCampaigns}>
        {() =>
          campaign ? (
            <Summary campaign={campaign} />
          ) : (
            lang('This campaign no longer exists.', 'Kampeni hii haipo tena.')
          )
        }
      </Loaded>
    </Dialog>
  );
}

/**
 * Takes an id instead of a campaign, so the dialog shows the listed state and not a copy from the
 * time of the click.
 */
export function openCampaignDetail(campaignId: string): Promise<void> {
  return openDialog((close) => <CampaignDetail campaignId={campaignId} close={() => close()} />);
}
