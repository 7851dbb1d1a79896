/*
 * Draws campaigns as rows and holds the actions that a row offers. A click on a row goes to
 * openCampaign, which loads the detail dialog, and the bin button goes to deleteCampaign, which
 * asks before it calls the server. The summary line and the waiting test are exported too, so
 * other views can word a campaign in the same way.
 */
import { Trash2 } from 'lucide-preact';
import type { Campaign } from '#contract/solvane/bulk.ts';
import { dotted } from '#core/dotted.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { bulkData } from '../bulk-data.ts';
import { BULK_WORDS, contactsCount, repeats } from '../words.ts';
import { sendStatuses } from './delivery-words.ts';

/**
 * Imports the detail module when a campaign is first opened. If forDialog yields nothing, no
 * dialog is shown and the promise resolves to undefined.
 */
export const openCampaign = async (id: string, listedStatus: Campaign['status']) =>
  (await forDialog(import('./campaign-detail.tsx')))?.showCampaign(id, listedStatus);

export const isWaiting = ({ status }: Campaign) => status === 'scheduled' || status === 'draft';

/**
 * The request is passed as a function together with the question, and the campaign's name stands
 * on the second line of the message.
 */
export function deleteCampaign({ id, name }: Campaign): Promise<boolean> {
  return runRequest({
    confirm: {
      title: WORDS.delete(),
      message: `${BULK_WORDS.confirmDelete()}\n${name}`,
      okText: WORDS.delete(),
      danger: true,
    },
    request: () => bulkData.call('DELETE /solvane/bulk/campaigns/:id', { params: { id } }),
    success: BULK_WORDS.deleted(),
  });
}

export function campaignLine(campaign: Campaign): string {
  const {
    status,
    sentCount = 0,
    recipientCount = 0,
    recurrence = 'none',
    scheduledFor,
    completedAt,
    startedAt,
    createdAt,
  } = campaign;
  // A waiting campaign shows how many it is meant for, any other its progress, such as 40/50. The
  // time is the planned one for a scheduled campaign, otherwise the latest stage known: completed,
  // then started, then created.
  return dotted(
    isWaiting(campaign) ? contactsCount(recipientCount) : `${sentCount}/${recipientCount}`,
    recurrence !== 'none' && `↻ ${repeats.label(recurrence)}`,
    formatDateTime(status === 'scheduled' ? scheduledFor : (completedAt ?? startedAt ?? createdAt)),
  );
}

export function CampaignRows({ campaigns, canDelete }: { campaigns: readonly Campaign[]; canDelete?: boolean }) {
  return (
    <ItemList>
      {campaigns.map((campaign) => {
        const { id, name, body, status } = campaign;
        const { label, tone } = sendStatuses.look(status);
        // A campaign without a name takes its text as title. The bin is withheld while a campaign
        // is being sent, even where canDelete is set.
        return (
          <Item
            key={id}
            title={name || body}
            detail={
              <>
                {body?.slice(0, 120)}
                <br />
                {campaignLine(campaign)}
              </>
            }
            onClick={() => openCampaign(id, status)}
            trailing={
              <>
                <Badge tone={tone}>{label}</Badge>
                {canDelete && status !== 'sending' && (
                  <IconButton
                    icon={Trash2}
                    label={`${WORDS.delete()}: ${name}`}
                    onClick={() => deleteCampaign(campaign)}
                  />
                )}
              </>
            }
          />
        );
      })}
    </ItemList>
  );
}
