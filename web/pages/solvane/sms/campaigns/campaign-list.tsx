/*
 * Shows the campaigns screen from one list resource, split by status into cards for work under
 * way, drafts and history. View passes that resource to useFresh, and Loaded hands the rows to the
 * render function. The same compose action serves the main button and the button of the empty
 * state, so the two open the same sheet.
 */
import { Megaphone, Send } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { MainButton } from '#ui/screen/screen-actions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { bulkData } from '../bulk-data.ts';
import { openCompose } from '../page-actions.ts';
import { BULK_WORDS } from '../words.ts';
import { CampaignRows } from './campaign-rows.tsx';

const campaigns = bulkData.list('GET /solvane/bulk/campaigns', 'campaigns');

/**
 * Titles come from lang when the function is called, which is once a render with loaded data. A
 * status named on no shelf would leave its campaigns off the screen.
 */
const shelves = () => [
  { title: lang('Sending & scheduled', 'Zinazotumwa na zilizopangwa'), statuses: ['scheduled', 'sending'] },
  { title: lang('Drafts', 'Rasimu'), statuses: ['draft'] },
  { title: lang('History', 'Historia'), statuses: ['sent', 'failed', 'cancelled'] },
];

export function View() {
  useFresh(campaigns);
  const compose = { label: BULK_WORDS.compose(), icon: Send, run: () => openCompose() };
  return (
    <Screen title={BULK_WORDS.campaigns()} mainAction={compose}>
      <Loaded resource={campaigns}>
        {(all) => [
          all.length === 0 && (
            <Card>
              <EmptyState icon={Megaphone} action={<MainButton action={compose} repeated />}>
                {lang('No campaigns yet.', 'Bado hakuna kampeni.')}
              </EmptyState>
            </Card>
          ),
          ...shelves().map(({ title, statuses }) => {
            // A shelf without campaigns gives no card, and its title counts its own rows: two
            // drafts read "Drafts · 2".
            const shelved = all.filter(({ status }) => statuses.includes(status));
            return (
              shelved.length > 0 && (
                <Card key={title} title={`${title} · ${shelved.length}`} flush>
                  <CampaignRows campaigns={shelved} canDelete />
                </Card>
              )
            );
          }),
        ]}
      </Loaded>
    </Screen>
  );
}
