/*
 * Lists the omnichannel campaigns of the current client and gives access to creating, editing and
 * reviewing them. The rows come from one list resource kept per client, which the screen asks to
 * be fresh when it renders. The wizard and the review drawer are loaded by dynamic import at the
 * moment they are wanted, so the list does not carry their code. A brief left in the shared
 * handedBrief signal opens the wizard as soon as the screen mounts.
 */
import { Plus } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { platformLabel } from '#contract/ads-manager/account.ts';
import type { Omni } from '#contract/ads-manager/omni.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { adsData, perClient } from '../ads-data.ts';
import { goals } from '../create/draft/goals.ts';
import { budgetText } from '../frame/ads-money.ts';
import { placesText } from './geo-chips.ts';
import { handedBrief } from './handed-brief.ts';
import { omniStates, omniTitle } from './omni-words.tsx';

const omnis = perClient(() => adsData.list('GET /ads-manager/omni', 'campaigns'));

/**
 * Called without a record it starts a new campaign, and with one it edits that record. The
 * optional call means that nothing opens when forDialog yields no module.
 */
const openWizard = async (edited?: Omni) => (await forDialog(import('./omni-wizard.tsx')))?.openOmniWizard(edited);
const review = async ({ omniId }: Omni) => (await forDialog(import('./omni-drawer.tsx')))?.openOmniDrawer(omniId);

export function View() {
  useFresh(omnis());
  useEffect(() => {
    // The empty dependency list limits this to the mount, so a brief handed over later does not
    // open the wizard by itself. The wizard empties the signal when it takes the brief, which
    // keeps a later visit from opening it again with the same text.
    if (handedBrief.value) void openWizard();
  }, []);

  // Editing is offered on rows with the status draft alone; for other rows the second action is
  // false. The main action wraps openWizard in a function without parameters, so nothing passed to
  // run can be mistaken for a campaign to edit.
  return (
    <Screen
      title={omniTitle()}
      description={lang(
        'One brief + your creatives → AI-built drafts on Meta, Google and X.',
        'Maelezo mamoja + picha zako → rasimu za AI kwenye Meta, Google na X.',
      )}
      mainAction={{ label: lang('New campaign', 'Kampeni mpya'), icon: Plus, run: () => openWizard() }}
    >
      <RecordList<Omni>
        source={omnis()}
        rowKey={({ omniId }) => omniId}
        columns={[
          textColumn(WORDS.name(), ({ name }) => name),
          textColumn(lang('Platforms', 'Majukwaa'), ({ platforms }) =>
            platforms?.map((platform) => platformLabel(platform)).join(', '),
          ),
          textColumn(lang('Objective', 'Lengo'), ({ objective }) => goals.label(objective)),
          textColumn(lang('Budget', 'Bajeti'), (omni) => budgetText(omni)),
          textColumn(lang('Locations', 'Maeneo'), placesText),
          dateColumn(WORDS.date(), ({ createdAt }) => createdAt),
          badgeColumn(WORDS.status(), ({ status }) => omniStates.look(status)),
        ]}
        rowActions={(omni) => [
          { label: lang('Review', 'Kagua'), run: () => review(omni) },
          omni.status === 'draft' && { label: WORDS.edit(), run: () => openWizard(omni) },
        ]}
        empty={lang(
          'No campaigns yet. Write one brief, and get drafts for every platform.',
          'Bado hakuna kampeni. Andika maelezo mara moja, upate rasimu za kila jukwaa.',
        )}
      />
    </Screen>
  );
}
