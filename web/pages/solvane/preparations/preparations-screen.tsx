/*
 * Shows the preparations of an event as tabs, with one part of the plan open at a time. The
 * `section` in the address decides which part is shown, and choosing a tab changes that section
 * once `mayLeaveForms` agrees, so the screen keeps no tab state of its own. The plan is read from
 * the workspace at each render and handed to the open part. The first visit to an event without a
 * checklist also stores the preset.
 */
import type { ComponentType } from 'preact';
import { useEffect } from 'preact/hooks';
import type { Plan } from '#contract/solvane/plan.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { runPageAction, sectionQuery, showSection } from '#core/page-navigation.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { MeetingList } from '../meetings/meeting-list.tsx';
import { TAB_NAMES } from '../words.ts';
import { Checklist, showCategory } from './checklist.tsx';
import { BundleList, CardBatchList, type InPlan } from './plan-lists.tsx';
import { planProgress } from './plan-rules.ts';
import { savePlan, shownPlan } from './save-plan.ts';
import { TimetableForm } from './timetable-form.tsx';

/**
 * One tab. `action` is the name given to `runPageAction` when the main button is pressed, and a
 * part without `add`, like the timetable, has no main button.
 */
interface Part {
  value: string;
  label: string;
  Body: ComponentType<InPlan>;
  add?: { label: string; action: string };
}

/**
 * A function and not a constant, so that the labels are looked up at each render in the language
 * of that moment. The return type promises at least one part, which lets `all[0]` serve as a
 * fallback without a check.
 */
const parts = (): [Part, ...Part[]] => [
  {
    value: 'checklist',
    label: lang('Checklist', 'Shughuli'),
    Body: Checklist,
    add: { label: lang('New activity', 'Shughuli mpya'), action: 'new-activity' },
  },
  {
    value: 'meetings',
    label: lang('Meetings', 'Vikao'),
    Body: MeetingList,
    add: { label: lang('New meeting', 'Kikao kipya'), action: 'new-meeting' },
  },
  {
    value: 'bundles',
    label: lang('Bundles', 'Vifurushi'),
    Body: BundleList,
    add: { label: lang('New bundle', 'Kifurushi kipya'), action: 'new-bundle' },
  },
  {
    value: 'cards',
    label: lang('Cards', 'Kadi'),
    Body: CardBatchList,
    add: { label: lang('New batch', 'Fungu jipya'), action: 'new-card-batch' },
  },
  { value: 'timetable', label: lang('Timetable', 'Ratiba ya siku'), Body: TimetableForm },
];

/**
 * Turns the figures of `planProgress` into a bar and a list of facts. Cancelled activities are
 * already left out, so with 10 activities, 2 of them cancelled and 4 booked or done, the fact
 * reads 4/8.
 */
function PlanProgress({ plan }: { plan: Plan }) {
  const progress = planProgress(plan);
  return (
    <Card>
      <Stack gap="small">
        <Progress
          label={`${lang('Progress', 'Maendeleo')} · ${progress.assignedCount} ${lang('with a contact', 'zina mtu')}`}
          value={progress.overall}
          detail={`${progress.overall}%`}
          tone="success"
        />
        <Facts
          facts={[
            {
              label: lang('Activities done', 'Shughuli tayari'),
              value: `${progress.doneItems}/${progress.totalItems}`,
            },
            {
              label: lang('Meetings held', 'Vikao vilivyofanyika'),
              value: `${progress.heldMeetings}/${progress.meetingCount}`,
            },
            { label: lang('Budget', 'Bajeti'), value: formatMoney(progress.budgetTzs) },
            { label: lang('Agreed', 'Makubaliano'), value: formatMoney(progress.agreedTzs) },
            { label: lang('Paid', 'Imelipwa'), value: formatMoney(progress.spentTzs) },
          ]}
        />
      </Stack>
    </Card>
  );
}

function PreparationsScreen({ workspace }: InEvent) {
  const plan = shownPlan(workspace);
  const all = parts();
  // A missing or unknown section falls back to the first part, the checklist.
  const { value: shown, Body, add } = all.find(({ value }) => value === sectionQuery.value.get('section')) ?? all[0];

  // The preset is stored once, so that every device shows it in the same words.
  useEffect(() => {
    // The empty change is enough, because `savePlan` starts from `planOf`, which puts the preset
    // in place of an empty checklist. If the stored plan has activities by the time of the save,
    // those are kept and the preset is not used. The effect has no dependencies, so it runs once
    // each time the screen is mounted.
    if (!workspace.event.settings?.maandalizi?.items?.length)
      void runRequest({ request: () => savePlan(workspace, () => ({})) });
  }, []);

  return (
    <Screen
      title={TAB_NAMES.preparations()}
      mainAction={add && { label: add.label, run: () => runPageAction(add.action) }}
      moreActions={[
        shown === 'checklist' && {
          label: lang('New category', 'Aina mpya'),
          // `showCategory` is handed to the dialog as a callback, so this screen does not have to
          // know how the checklist brings a category into view.
          run: async () => (await forDialog(import('./plan-dialogs.tsx')))?.showCategory(showCategory),
        },
      ]}
    >
      <Tabs
        label={TAB_NAMES.preparations()}
        options={all}
        value={shown}
        onChange={async (section) => (await mayLeaveForms()) && showSection('maandalizi', { section })}
      />
      {shown === 'checklist' && <PlanProgress plan={plan} />}
      <Body workspace={workspace} plan={plan} />
    </Screen>
  );
}

/**
 * The screen needs a workspace, so it is exported only in the wrapping of `eventView`.
 */
export const View = eventView(PreparationsScreen);
