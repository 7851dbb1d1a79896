/*
 * Shows how far the setup has come, as a percentage and a list of steps. The steps and their done
 * state come from the automations resource, while the words and the place to go for each known key
 * are kept here. Pressing a step navigates to the section where it is set, and nothing is edited
 * in the list itself.
 */
import { Check, Circle } from 'lucide-preact';
import { wholePercentOf } from '#contract/numbers.ts';
import type { SetupStep } from '#contract/solvane/automation.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { Card } from '#ui/display/card.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { automations } from '../event-sms/sms-data.ts';

type Words = [english: string, swahili: string];

/**
 * Looked up by the key of a step from the server, so a key must match exactly. Partial makes the
 * lookup possibly undefined, which forces the caller to handle a key that has no entry. The place
 * is a tab and, where needed, a section inside it: minimum leads to the committee section of
 * settings.
 */
const SETUP_STEPS: Partial<Record<string, { title: Words; hint: Words; place: [tab: string, section?: string] }>> = {
  sms: {
    title: ['SMS provider', 'Mtoa huduma wa SMS'],
    hint: ['Every message goes through it', 'Kila ujumbe hupitia hapa'],
    place: ['settings', 'sms'],
  },
  eventDate: {
    title: ['Event date', 'Tarehe ya tukio'],
    hint: ['The countdown counts to it', 'Vikumbusho huhesabu hadi siku hii'],
    place: ['settings', 'overview'],
  },
  venue: {
    title: ['Venue', 'Ukumbi'],
    hint: ['Printed on cards and in messages', 'Huandikwa kwenye kadi na jumbe'],
    place: ['settings', 'overview'],
  },
  guests: {
    title: ['Guests', 'Waalikwa'],
    hint: ['Add them with their phones', 'Waongeze pamoja na simu zao'],
    place: ['guests'],
  },
  committee: {
    title: ['Committee members', 'Wanakamati'],
    hint: ['Form a committee', 'Unda kamati'],
    place: ['committees'],
  },
  meetings: {
    title: ['Meetings', 'Vikao'],
    hint: ['Plan the first one', 'Panga cha kwanza'],
    place: ['maandalizi', 'meetings'],
  },
  minimum: {
    title: ['Committee minimum', 'Kima cha chini cha kamati'],
    hint: ['What each member gives at least', 'Kiasi cha chini cha kila mwanakamati'],
    place: ['settings', 'committee'],
  },
};

function Step({ step: { key, done, value, unlocks = 0 } }: { step: SetupStep }) {
  // A key without an entry still gives a usable row: the key itself stands as the title, there is
  // no hint, and a press opens settings with no section named. A finished step shows its value as
  // the detail, and falls back to the hint when the value is empty.
  const { title, hint, place: [tab, section] = [] } = SETUP_STEPS[key] ?? {};
  // Only an unfinished step tells what it would unlock. With unlocks at 2 the Swahili text is
  // "itaamsha kanuni 2"; with 0, or once the step is done, this is false and no text is made.
  const unlocked = !done && unlocks > 0 && lang(`unlocks ${counted(unlocks, 'rule')}`, `itaamsha kanuni ${unlocks}`);
  return (
    <Item
      leading={<IconBox icon={done ? Check : Circle} tone={done ? 'success' : 'neutral'} />}
      title={title ? lang(...title) : key}
      detail={dotted((done && value) || (hint && lang(...hint)), unlocked)}
      trailing={`${done ? lang('Change', 'Badilisha') : lang('Set', 'Weka')} ›`}
      onClick={() => showSection(tab ?? 'settings', { section })}
    />
  );
}

/**
 * The body runs inside Loaded, so it reads the setup from the resource's data rather than fetching
 * anything itself.
 */
export function SetupChecklist() {
  const title = lang('System setup', 'Maandalizi ya mfumo');
  return (
    <Loaded resource={automations}>
      {({ setup }) => {
        // A reply without setup gives an empty list instead of an error. The percentage counts
        // finished steps against all steps sent, including those with unknown keys: 3 done out of
        // 4 is 75%.
        const steps = setup?.steps ?? [];
        const percent = wholePercentOf(steps.filter(({ done }) => done).length, steps.length);
        return (
          <Card
            title={title}
            description={lang(
              'Fill these in so everything works. Tap any item to set it.',
              'Jaza haya ili kila kitu kifanye kazi. Bofya sehemu yoyote kuiweka.',
            )}
            actions={<strong>{`${percent}%`}</strong>}
          >
            <Progress label={title} value={percent} tone="success" />
            <ItemList>
              {steps.map((step) => (
                <Step key={step.key} step={step} />
              ))}
            </ItemList>
          </Card>
        );
      }}
    </Loaded>
  );
}
