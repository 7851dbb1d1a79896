/*
 * Opens the shared SMS campaign dialog with this page's wording, in English or Swahili, and the
 * tenant's sender name as default. A campaign to edit and group keys to preselect are both
 * optional and passed on independently. When no groups are loaded, the dialog's text carries a
 * button that reloads them.
 */
import { lang } from '#core/language.ts';
import { audienceGroups } from '#features/audience/audience-groups.ts';
import { openSmsCampaignDialog } from '#features/sms-compose/campaign-dialog.tsx';
import { Button } from '#ui/actions/button.tsx';
import { tenantSenderName } from '../frame/openers.ts';
import type { Campaign } from './campaigns.ts';

export function openCampaignEditor({ editing, groupKeys }: { editing?: Campaign; groupKeys?: string[] } = {}) {
  // Spreading undefined adds no key, so a call without arguments passes neither editing nor
  // preselect. An empty groupKeys array is truthy and still produces a preselect, one without ids.
  return openSmsCampaignDialog({
    ...(editing && { editing }),
    ...(groupKeys && {
      preselect: { ids: groupKeys, among: (all) => all.filter(({ key }) => groupKeys.includes(key)) },
    }),
    defaultSender: tenantSenderName,
    segmentWithoutGroups: () => '(no groups selected)',
    words: {
      noGroups: (
        <>
          {lang('No contact groups loaded.', 'Hakuna makundi ya anwani yaliyopakiwa.')}{' '}
          <Button variant="link" onClick={() => audienceGroups.reload()}>
            {lang('Load now', 'Pakia sasa')}
          </Button>
        </>
      ),
      chooseGroups: lang('Select one or more contact groups above', 'Chagua kundi moja au zaidi hapo juu'),
      emptyMessage: lang('Please write a message body', 'Tafadhali andika ujumbe'),
      sent: lang('Campaign sent!', 'Kampeni imetumwa!'),
      draftSaved: lang('Campaign saved as draft', 'Kampeni imehifadhiwa kama rasimu'),
    },
  });
}
