/*
 * Draws the settings page as a row of tabs with one section's body beneath. Which body appears is
 * decided by the page query, not by local state: a tab press first asks whether open forms may be
 * left, then navigates, and the changed query redraws the screen. The event props pass unchanged
 * to the chosen body. A second, smaller screen holds the trash without needing an event, and both
 * are handed to eventView at the end.
 */
import { History } from 'lucide-preact';
import type { ComponentType } from 'preact';
import { lang } from '#core/language.ts';
import { runPageAction, sectionQuery, showSection } from '#core/page-navigation.ts';
import { WORDS } from '#ui/common-words.ts';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { PublicLinks } from '../claims/public-links.tsx';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS, TAB_NAMES } from '../words.ts';
import { FamilySettings, ThresholdSettings } from './amount-settings.tsx';
import { EventDetailsCard } from './event-form.tsx';
import { InstallCard } from './install-card.tsx';
import { SmsSettings, WhatsAppSettings } from './provider-settings.tsx';
import { SetupChecklist } from './setup-checklist.tsx';
import { EventTrash, WorkspaceEvents } from './workspace-events.tsx';

function Overview(props: InEvent) {
  return (
    <>
      <EventDetailsCard {...props} />
      <PublicLinks {...props} />
      <InstallCard />
    </>
  );
}

type Section = { value: string; label: string; Body: ComponentType<InEvent> };

const trashWord = () => lang('Trash', 'Takataka');

/**
 * Built on each call, so the labels follow the language at render time. The tuple type demands at
 * least one entry, which lets the first one serve as the fallback section.
 */
const sections = (): [Section, ...Section[]] => [
  { value: 'overview', label: WORDS.overview(), Body: Overview },
  { value: 'family', label: TAB_NAMES.family(), Body: FamilySettings },
  { value: 'committee', label: lang('Committee and cards', 'Kamati na kadi'), Body: ThresholdSettings },
  { value: 'setup', label: lang('Setup', 'Mfumo'), Body: SetupChecklist },
  { value: 'sms', label: 'Bulk SMS', Body: SmsSettings },
  { value: 'whatsapp', label: 'WhatsApp', Body: WhatsAppSettings },
  { value: 'events', label: lang('Events', 'Matukio'), Body: WorkspaceEvents },
  { value: 'trash', label: trashWord(), Body: EventTrash },
];

/**
 * A refusal leaves the query as it was, so the current tab and its unsaved input stay in place.
 */
async function chooseSection(section: string): Promise<void> {
  if (await mayLeaveForms()) showSection('settings', { section });
}

function SettingsScreen(props: InEvent) {
  const all = sections();
  // Reading the signal here makes the screen redraw when the query changes. A query of section=sms
  // shows SmsSettings, while a missing or unknown value falls back to the first entry, overview.
  const { value: shown, Body } = all.find(({ value }) => value === sectionQuery.value.get('section')) ?? all[0];
  return (
    <Screen
      title={WORDS.settings()}
      narrow
      moreActions={[
        {
          label: EVENT_WORDS.activity(),
          icon: History,
          // The drawer's code is loaded when the action is run, so opening settings does not wait
          // for it.
          run: async () => (await import('../activity/activity-trail.ts')).openActivityDrawer(),
        },
      ]}
    >
      <Tabs label={WORDS.settings()} options={all} value={shown} onChange={chooseSection} />
      <Body {...props} />
    </Screen>
  );
}

/** The last event can be brought back from here after it was deleted. */
function TrashAlone() {
  return (
    <Screen
      title={trashWord()}
      narrow
      mainAction={{ label: EVENT_WORDS.newEvent(), run: () => runPageAction('new-event') }}
    >
      <EventTrash />
    </Screen>
  );
}

export const View = eventView(SettingsScreen, [], TrashAlone);
