/*
 * Puts the settings of the ads manager behind four tabs: team access, guardrails, AI operator and
 * brand voice. The page maps the open tab to a component and draws that one alone. Brand voice is
 * the pane defined here: it loads the stored briefs, turns the first into text fields, and on
 * saving turns the fields back into the shape the server takes. Leaving a tab first asks the
 * unsaved-changes guard, and a change of client builds the pane anew.
 */
import { signal } from '@preact/signals';
import { Pen, ShieldCheck, Sparkles, Users } from 'lucide-preact';
import type { BrandBrief } from '#contract/ads-manager/automation.ts';
import { lang } from '#core/language.ts';
import type { Resource } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { activeClientId, adsData } from '../ads-data.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { savedText, worded } from '../frame/failures.ts';
import { Guardrails, guardrailsWord, Operator } from './fixed-settings.tsx';
import { TeamAccess, teamWord } from './team-access.tsx';

const brandWord = () => lang('Brand voice', 'Sauti ya chapa');
/**
 * Turns a comma separated field into a list, trimming each phrase and dropping empty ones: "local
 * delivery, , low price," gives two phrases. It is the way back from the ", " join in valuesOf, so
 * a phrase can't itself contain a comma; it would come back as two.
 */
const phrasesOf = (text: string) =>
  text
    .split(',')
    .map((phrase) => phrase.trim())
    .filter(Boolean);

/** The id of a brief that was just made is known only once it has been read again. */
const valuesOf = ([brief]: readonly BrandBrief[]) => ({
  voice: brief?.voice ?? '',
  dos: brief?.dos?.join(', ') ?? '',
  donts: brief?.donts?.join(', ') ?? '',
  audience: brief?.audience ?? '',
  valueProps: brief?.valueProps ?? [],
  brandBriefId: brief?.brandBriefId,
});

/**
 * Edits the first brief in the list, or starts from blank fields when there is none. It is drawn
 * inside Loaded, after the briefs have arrived, because the initial values are taken from them.
 */
function BriefForm({ briefs }: { briefs: Resource<BrandBrief[]> }) {
  const stored = briefs.data ?? [];
  // Both the starting values and the record go through valuesOf, so stored and edited values are
  // compared in the same text form.
  const form = useForm({
    initial: valuesOf(stored),
    record: editedSettings(briefs, stored, valuesOf),
    // The four text fields are cleaned up here. The rest, valueProps and brandBriefId, have no
    // field on screen but travel along in others, so that saving sends them back unchanged.
    // Dropping them from valuesOf would drop them from the request too.
    submit({ voice, dos, donts, audience, ...others }) {
      const body = {
        voice: voice.trim(),
        dos: phrasesOf(dos),
        donts: phrasesOf(donts),
        audience: audience.trim(),
        ...others,
      };
      // One POST serves both cases: brandBriefId holds the id of the brief being edited, and is
      // undefined when no brief was stored.
      return worded(adsData.call('POST /ads-manager/brand-briefs', { body }));
    },
    onSaved: () => toast(savedText()),
  });
  const { fields } = form;
  return (
    <Form form={form} columns={1}>
      <TextField
        field={fields.voice}
        label={lang('Voice / tone', 'Sauti / mtindo')}
        placeholder={lang('Trustworthy, practical, value-first', 'Ya kuaminika, ya vitendo, inayojali thamani')}
      />
      <TextField
        field={fields.dos}
        label={lang('Do (comma separated)', 'Fanya (tenganisha kwa koma)')}
        placeholder={lang(
          'Emphasise durability, local delivery, today’s price',
          'Sisitiza uimara, usafirishaji, bei ya leo',
        )}
      />
      <TextField
        field={fields.donts}
        label={lang('Do not (comma separated)', 'Usifanye (tenganisha kwa koma)')}
        placeholder={lang(
          'No exaggerated claims, no English-only on cold audiences',
          'Usitie chumvi, usitumie Kiingereza pekee kwa hadhira mpya',
        )}
      />
      <TextField
        field={fields.audience}
        label={lang('Primary audience', 'Hadhira kuu')}
        placeholder={lang('Home builders & contractors, Mwanza', 'Wajenzi na wakandarasi, Mwanza')}
      />
    </Form>
  );
}

function BrandVoice() {
  // Read each time the tab opens, since the form sends back all that it shows.
  const briefs = adsData.useList('GET /ads-manager/brand-briefs', 'briefs?');
  return (
    <Card
      title={brandWord()}
      icon={Pen}
      description={lang(
        'The AI copywriter applies this voice, audience and exclusion list to every blueprint and copy variant.',
        'AI hufuata sauti, hadhira na makatazo haya katika kila mpango na kila maandishi.',
      )}
    >
      <Loaded resource={briefs}>{() => <BriefForm briefs={briefs} />}</Loaded>
    </Card>
  );
}

/**
 * The keys are the tab values, and the type of openTab is derived from them. A new pane needs an
 * entry here and an option in the tabs below.
 */
const PANES = { team: TeamAccess, guardrails: Guardrails, operator: Operator, brand: BrandVoice };
/**
 * Lives at module level, so the chosen tab outlasts the page component: coming back to settings
 * shows the same tab until the app is reloaded.
 */
const openTab = signal<keyof typeof PANES>('team');

export function View() {
  // Reading the signal while drawing is what redraws the page when the tab changes.
  const Pane = PANES[openTab.value];
  // The tab moves on only after mayLeaveForms answers yes; otherwise openTab keeps its value and
  // the form stays in place. The pane is keyed by the active client, so switching client discards
  // its local state and mounts it again instead of carrying one client's form over to another.
  return (
    <Screen title={WORDS.settings()}>
      <Tabs
        id="setTabs"
        label={WORDS.settings()}
        value={openTab.value}
        onChange={async (tab) => (await mayLeaveForms()) && (openTab.value = tab)}
        options={[
          { value: 'team', label: teamWord(), icon: Users },
          { value: 'guardrails', label: guardrailsWord(), icon: ShieldCheck },
          { value: 'operator', label: ADS_WORDS.operator(), icon: Sparkles },
          { value: 'brand', label: brandWord(), icon: Pen },
        ]}
      />
      <Pane key={activeClientId.value} />
    </Screen>
  );
}
