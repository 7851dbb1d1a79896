/*
 * Lists the WhatsApp campaigns and lets the user check the audience of any of them or send a
 * draft. The checked signal holds the ids of the opened rows; a row action toggles an id, and an
 * opened row mounts RowCheck, which requests the check and draws it with AudienceCheck. Sending
 * goes through waSendCampaign, which asks for confirmation first.
 */
import { useSignal } from '@preact/signals';
import type { WhatsAppCampaign } from '#contract/messaging/whatsapp-campaign-requests.ts';
import { lang } from '#core/language.ts';
import { useFresh, useResource } from '#core/requests/resource.ts';
import { messagingData } from '#features/messaging-data.ts';
import { sendingToText } from '#features/whatsapp/sending.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { statusBadge } from '../frame/status-badge.ts';
import { AudienceCheck, checkAudience, previewFailed } from './audience-check.tsx';

const campaigns = messagingData.list('GET /whatsapp/campaigns', 'campaigns?');

/**
 * Pads to two digits, so 9 becomes "09:00" and 14 becomes "14:00". The campaign form labels its
 * hour choices with the same function.
 */
export const hourText = (hour: number) => `${String(hour).padStart(2, '0')}:00`;

/**
 * CampaignList offers this only on rows with the status draft, so a campaign in any other state
 * has no send action.
 */
function waSendCampaign({ campaignId, requireOptIn }: WhatsAppCampaign): Promise<boolean> {
  // The confirmation must say who will be reached, and that depends on the campaign's own setting:
  // with opt-in required, only people who wrote first; otherwise everyone who has not opted out.
  const promise = requireOptIn
    ? lang(
        'Only people who wrote to you first and have not opted out will receive it.',
        'Watakaopokea ni waliokuandikia kwanza na hawajajiondoa.',
      )
    : lang('People who have opted out will not receive it.', 'Waliojiondoa hawatapokea.');
  return runRequest({
    confirm: `${lang('Send this campaign now?', 'Tuma kampeni hii sasa?')} ${promise}`,
    request: () => messagingData.call('POST /whatsapp/campaigns/:campaignId/execute', { params: { campaignId } }),
    success: sendingToText,
    failure: lang('Could not send', 'Imeshindwa kutuma'),
  });
}

function RowCheck({ campaignId }: { campaignId: string }) {
  // RowCheck is mounted only for an opened row, so the audience is requested when somebody asks
  // for it and not for every campaign in the list. The id is the dependency that ties the check to
  // its campaign.
  const check = useResource(() => checkAudience(campaignId), [campaignId]);
  return (
    <Loaded resource={check} loading={lang('Checking…', 'Inakagua…')} failed={previewFailed()}>
      {({ counts, headroom, quality }) => <AudienceCheck counts={counts} headroom={headroom} quality={quality} />}
    </Loaded>
  );
}

export function CampaignList() {
  // A list rather than a single id, so several checks can be open side by side for comparison.
  const checked = useSignal<string[]>([]);
  const open = checked.value;
  // Builds a new array each time, because the signal notifies its readers when it is given a
  // different value, not when an array is changed in place. With a and b open, toggling a leaves
  // b, and toggling c gives a, b, c.
  const toggle = (id: string) =>
    (checked.value = open.includes(id) ? open.filter((other) => other !== id) : [...open, id]);
  useFresh(campaigns);
  return (
    <RecordList<WhatsAppCampaign>
      source={campaigns}
      rowKey={(campaign) => campaign.campaignId}
      empty={lang('No WhatsApp campaigns yet.', 'Bado hakuna kampeni za WhatsApp.')}
      columns={[
        textColumn(lang('Campaign', 'Kampeni'), (campaign) => campaign.name, {
          strong: true,
          detail: (campaign) => campaign.templateName,
        }),
        numberColumn(lang('Recipients', 'Wapokeaji'), (campaign) => campaign.queuedCount),
        numberColumn(lang('Sent', 'Zimetumwa'), (campaign) => campaign.sentCount),
        textColumn(
          lang('Hours', 'Saa'),
          (campaign) => `${hourText(campaign.sendWindowStartHour)}–${hourText(campaign.sendWindowEndHour)}`,
          { phone: 'hidden' },
        ),
        dateColumn(WORDS.date(), (campaign) => campaign.createdAt),
        badgeColumn(WORDS.status(), (campaign) => statusBadge(campaign.status), {
          // The reason sits under the status badge, so a failed campaign explains itself without
          // being opened.
          detail: (campaign) => campaign.failureReason,
        }),
      ]}
      rowActions={(campaign) => [
        {
          label: open.includes(campaign.campaignId)
            ? lang('Hide check', 'Ficha ukaguzi')
            : lang('Check audience', 'Kagua walengwa'),
          run: () => toggle(campaign.campaignId),
        },
        campaign.status === 'draft' && { label: WORDS.send(), run: () => waSendCampaign(campaign) },
      ]}
      expanded={({ campaignId }) => open.includes(campaignId) && <RowCheck campaignId={campaignId} />}
    />
  );
}
