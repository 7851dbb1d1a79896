import type { ContactGroup } from '#contract/crm/contact.ts';
import type { AudienceGroup } from '#contract/messaging/audience.ts';
import { lang } from '#core/language.ts';
import { logActivity } from '#features/crm-data.ts';
import { openSmsCampaignDialog } from '#features/sms-compose/campaign-dialog.tsx';
import { openSmsComposer } from '#features/sms-compose/sms-composer.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { groups } from '../records.ts';
import { gatewayPhone } from './phone-rule.ts';

const QUOTED_CHARACTERS = 120;

/** A server makes an audience's key as it likes. Without the group's id in it, the name tells. */
function audienceOf({ groupId, groupName }: ContactGroup, all: AudienceGroup[]): AudienceGroup | undefined {
  return all.find(({ key }) => key.split(':').includes(groupId)) ?? all.find(({ label }) => label === groupName);
}

export function composeSms(phone?: string): Promise<boolean> {
  return openSmsComposer({ phone, search: true, phoneRule: gatewayPhone });
}

/** A campaign that goes out is logged among the activities. */
export async function composeCampaign(groupIds: string[] = []): Promise<void> {
  const known = groupIds.length > 0 && (await forDialog(groups.load()));
  if (known === undefined) return;
  const asked = known && known.ok ? known.data.filter(({ groupId }) => groupIds.includes(groupId)) : [];
  const outcome = await openSmsCampaignDialog({
    words: {
      noGroups: lang(
        'No contacts found. Add customers in Accounting or leads in CRM.',
        'Hakuna anwani. Ongeza wateja kwenye Uhasibu au watarajiwa kwenye CRM.',
      ),
      chooseGroups: lang('Select one or more groups above', 'Chagua kundi moja au zaidi hapo juu'),
      emptyMessage: lang('Write a message first', 'Andika ujumbe kwanza'),
      sent: lang('Sent!', 'Imetumwa!'),
      draftSaved: lang(
        'Campaign saved as draft. View in Messaging module.',
        'Kampeni imehifadhiwa kama rasimu. Iangalie kwenye Ujumbe.',
      ),
    },
    segmentWithoutGroups: (name) => name,
    ...(groupIds.length > 0 && {
      preselect: { ids: groupIds, among: (all) => asked.flatMap((group) => audienceOf(group, all) ?? []) },
    }),
  });
  if (!outcome?.result) return;
  const { name, groupKeys, body } = outcome.campaign;
  const { dispatched, skipped, failed } = outcome.result;
  await logActivity({
    activityType: 'campaign',
    leadId: 'system',
    summary: `SMS Campaign: ${name || 'Untitled'} — ${dispatched} sent, ${skipped} skipped, ${failed} failed`,
    note: `Groups: ${groupKeys.join(', ')}\nMessage: ${body.slice(0, QUOTED_CHARACTERS)}`,
  });
}
