/*
 * Draws the form step that decides who sees the ads, where and until when. Places, ages and gender
 * are asked for whatever the platforms, while interests, keywords, languages and placements appear
 * just when the draft has a single platform. Fields write straight to the signals in
 * `flow.fields`, and pickers that keep lists mostly go through `flow.change`. The searches share
 * `SearchPicker`: a query fetches rows, a pick adds one to the list, and the chips below show the
 * list and let items be removed.
 */
import { type Signal, useSignal } from '@preact/signals';
import { Sparkles } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { platformLabel } from '#contract/ads-manager/account.ts';
import type { TargetingItem } from '#contract/ads-manager/targeting-requests.ts';
import { today } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { CheckboxGroupField, RadioField } from '#ui/form/choice-field.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { adsData } from '../../ads-data.ts';
import { audiences } from '../../audiences/audience-data.ts';
import { formatCompact } from '../../frame/ads-money.ts';
import { ChipRow, SearchPicker } from '../../frame/search-picker.tsx';
import { FormPart } from '../../frame/tick-chips.tsx';
import type { LocationChip } from '../draft/draft.ts';
import { adSetWord } from '../draft/goals.ts';
import { budgetStep } from '../draft/step-checks.ts';
import { addKeywords, locationChip, metaPlacements } from '../draft/targeting.ts';
import { accountsOf, onlyPlatform, platformsOf } from '../draft/targets.ts';
import type { OfFlow } from '../flow.ts';
import { BudgetBox } from './budget-box.tsx';

const genders = vocabulary({ all: ['Everyone', 'Wote'], male: ['Men', 'Wanaume'], female: ['Women', 'Wanawake'] });
const matchTypes = vocabulary({ broad: ['Broad', 'Pana'], phrase: ['Phrase', 'Kifungu'], exact: ['Exact', 'Kamili'] });
/**
 * The keys serve three times: as the order of the pickers, as the `kind` sent with a search, and
 * as the keys of `draft.facets`. Renaming one would leave the picks stored under the old key out
 * of sight.
 */
const facets = vocabulary({
  industries: ['Industries', 'Sekta'],
  titles: ['Job titles', 'Vyeo'],
  seniorities: ['Seniority', 'Ngazi ya kazi'],
  companySizes: ['Company size', 'Ukubwa wa kampuni'],
});

/**
 * Place types that belong to one platform. A type not listed here is read as the name of a
 * platform itself.
 */
const OWNERS: Partial<Record<string, string>> = { city: 'meta', region: 'meta', place: 'x' };

/** With several platforms, a place says which of them it is for. */
function placeLabel({ name, type }: LocationChip, isShared: boolean): string {
  // Countries get no platform name, as they aren't tied to one. On a shared draft a city is marked
  // as Meta's, while on a draft with one platform its name is enough.
  return dotted(name, isShared && type !== 'country' && platformLabel(OWNERS[type] ?? type));
}

/**
 * Asks the platforms in turn and merges their answers into one list. The first failed reply ends
 * the search and is returned as it is, so places already found are dropped rather than shown as if
 * they were complete.
 */
async function searchPlaces(platforms: string[], q: string): Promise<Result<{ chip: LocationChip; detail: string }[]>> {
  const found = new Map<string, { chip: LocationChip; detail: string }>();
  for (const platform of platforms) {
    const reply = await adsData.rows('GET /ads-manager/geo/search', 'results?', { query: { q, platform } });
    if (!reply.ok) return reply;
    for (const place of reply.data) {
      const chip = locationChip(platform, place);
      // Rows that give no chip are skipped. When two platforms give the same key, the place is
      // listed once: it keeps its first position but takes the later detail.
      if (chip) found.set(chip.key, { chip, detail: dotted(place.type, place.region, place.countryName) });
    }
  }
  return succeed([...found.values()]);
}

/**
 * Picks places for all the draft's platforms at once. A place whose key is already chosen is
 * ignored. Additions and removals set a new array, because a signal notices a new value and not a
 * push into the old one.
 */
function Locations({ flow }: OfFlow) {
  const { geo } = flow.fields;
  const platforms = platformsOf(flow.draft);
  const label = (chip: LocationChip) => placeLabel(chip, platforms.length > 1);
  return (
    <SearchPicker
      label={lang('Locations', 'Maeneo')}
      placeholder={lang('Country, region or city', 'Nchi, mkoa au mji')}
      search={(text) => searchPlaces(platforms, text)}
      describe={({ chip, detail }) => ({ title: label(chip), detail })}
      onPick={({ chip }) => geo.value.some(({ key }) => key === chip.key) || (geo.value = [...geo.value, chip])}
    >
      <ChipRow items={geo.value} label={label} onChange={(kept) => (geo.value = kept)} />
    </SearchPicker>
  );
}

/**
 * `label` and `typed` are handed on to the search picker untouched; the other props are used here.
 */
interface CataloguePickerProps {
  platform: string;
  kind: string;
  label: string;
  items: TargetingItem[];
  onChange: (items: TargetingItem[]) => void;
  /**
   * Lets the parent write into the search box from outside, as the suggested interests do.
   */
  typed?: Signal<string | undefined>;
  children?: ComponentChildren;
}

/**
 * Searches one kind of targeting item on one platform and keeps the picks as a list. Only `id` and
 * `name` are stored; the audience size is shown in the results and then dropped. An item is a
 * duplicate if its `id` is already in the list, even under another name.
 */
function CataloguePicker({ platform, kind, items, onChange, children, ...picker }: CataloguePickerProps) {
  return (
    <SearchPicker
      {...picker}
      placeholder={lang('Search…', 'Tafuta…')}
      shortest={kind === 'interests' ? 2 : 0}
      search={(q) => adsData.rows('GET /ads-manager/targeting/search', 'results', { query: { q, platform, kind } })}
      describe={({ name, size }) => ({ title: name, detail: size ? formatCompact(size) : undefined })}
      onPick={({ id, name }) => items.some((item) => item.id === id) || onChange([...items, { id, name }])}
    >
      <ChipRow items={items} label={({ name }) => name} onChange={onChange} />
      {children}
    </SearchPicker>
  );
}

/**
 * Adds suggested terms under the interest picker. Clicking one only fills in the search text,
 * since a term has no platform id yet; the interest is added once it is picked from the results.
 */
function Interests({ flow, platform }: OfFlow & { platform: string }) {
  const typed = useSignal<string | undefined>(undefined);
  const { interests, aiTerms } = flow.draft;
  // Names are compared without regard to case, so the idea "coffee" goes away once "Coffee" is
  // picked. An interest under a slightly different name leaves the idea in place.
  const ideas = aiTerms.filter((term) => !interests.some(({ name }) => name.toLowerCase() === term.toLowerCase()));
  return (
    <CataloguePicker
      platform={platform}
      kind="interests"
      label={lang('Interests', 'Mapendeleo')}
      typed={typed}
      items={interests}
      onChange={(items) => flow.change({ interests: items })}
    >
      {ideas.length > 0 && (
        <Row gap="tight">
          <Sparkles size={14} aria-hidden="true" />
          {lang('AI suggests', 'AI inapendekeza')}
          {ideas.map((idea) => (
            <button key={idea} type="button" class="flow-idea" onClick={() => (typed.value = idea)}>
              {idea}
            </button>
          ))}
        </Row>
      )}
    </CataloguePicker>
  );
}

/**
 * Collects keywords from a text box, finished by Enter, a comma or leaving the box. The match type
 * can be chosen on Google alone, but the chips show the type stored with the keyword.
 */
function Keywords({ flow, platform }: OfFlow & { platform: string }) {
  const text = useSignal('');

  function finish() {
    // The text must be read before it is emptied. After Enter the box is blank, so leaving it
    // afterwards hands `addKeywords` an empty text.
    flow.change(addKeywords(flow.draft, text.value));
    text.value = '';
  }

  function finishOnSeparator(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== ',') return;
    // Keeps the comma out of the now empty box and stops Enter from submitting a surrounding form.
    event.preventDefault();
    finish();
  }

  return (
    <Stack gap="small">
      <FormGrid>
        <TextField
          label={lang('Keywords', 'Maneno makuu')}
          placeholder={lang('Type one, then Enter', 'Andika, kisha Enter')}
          field={text}
          onKeyDown={finishOnSeparator}
          onBlur={finish}
        />
        {platform === 'google' && (
          <SelectField
            label={lang('Match type', 'Aina ya ulinganifu')}
            options={matchTypes.options()}
            field={flow.fields.kwMatch}
          />
        )}
      </FormGrid>
      <ChipRow
        items={flow.draft.keywords}
        label={(keyword) => dotted(keyword.text, matchTypes.label(keyword.matchType))}
        onChange={(keywords) => flow.change({ keywords })}
      />
    </Stack>
  );
}

/**
 * Offers the saved audiences of the Meta accounts in this draft, and the switch that lets Meta
 * reach beyond them. The switch stays when there are no audiences to list.
 */
function MetaAudiences({ flow }: OfFlow) {
  const onMeta = accountsOf(flow.draft).filter(({ platform }) => platform === 'meta');
  return (
    <>
      <Loaded resource={audiences()}>
        {(saved) => {
          // An audience is offered if its account is among the chosen ones and its kind doesn't
          // contain "exclu" in any case. Audiences meant for leaving people out would otherwise be
          // offered as people to reach.
          const usable = saved.filter(
            ({ adAccountId, kind }) =>
              !/exclu/i.test(kind) && onMeta.some((account) => account.adAccountId === adAccountId),
          );
          const options = usable.map(({ audienceId, name }) => ({ value: audienceId, label: name }));
          return (
            options.length > 0 && (
              <CheckboxGroupField
                layout="grid"
                label={lang('Saved audiences', 'Hadhira zilizohifadhiwa')}
                options={options}
                field={flow.fields.audIds}
              />
            )
          );
        }}
      </Loaded>
      <CheckboxField
        label={lang('Let Meta widen the audience (Advantage audience)', 'Meta ipanue hadhira (Advantage audience)')}
        field={flow.fields.auto}
      />
    </>
  );
}

/**
 * Lets Meta choose the placements or shows a grid to tick them by hand. Going back to automatic
 * hides the grid without clearing `positions`, so the ticks return with manual mode.
 */
function Placements({ flow }: OfFlow) {
  const { positions, placementMode } = flow.draft;
  // A checkbox needs one string, so publisher and position are joined. The position alone could
  // not tell two publishers apart.
  const placements = metaPlacements().map((placement) =>
    Object.assign(placement, { value: `${placement.publisher}:${placement.position}` }),
  );

  // Turns the flat list of ticks back into positions grouped by publisher: `a:x`, `a:y` and `b:x`
  // become `a` with x and y, and `b` with x. The order follows the placement list, not the order
  // of ticking.
  function choose(values: string[]) {
    const chosen: Record<string, string[]> = {};
    for (const { publisher, position } of placements.filter(({ value }) => values.includes(value)))
      (chosen[publisher] ??= []).push(position);
    // The whole record is replaced, so a publisher with no ticks left has no key at all. Readers
    // of `positions` must allow for that.
    flow.change({ positions: chosen });
  }

  return (
    <Stack gap="small">
      <RadioField
        label={lang('Placements', 'Sehemu za kuonekana')}
        options={[
          { value: 'automatic', label: lang('Automatic', 'Kiotomatiki') },
          { value: 'manual', label: lang('I choose', 'Nachagua mwenyewe') },
        ]}
        field={flow.fields.placementMode}
      />
      {placementMode === 'manual' && (
        <CheckboxGroupField
          aria-label={lang('Positions', 'Nafasi')}
          layout="grid"
          options={placements}
          value={placements
            .filter(({ publisher, position }) => positions[publisher]?.includes(position))
            .map(({ value }) => value)}
          onChange={choose}
        />
      )}
    </Stack>
  );
}

/** What only one platform understands, and a pool therefore leaves out. */
function PlatformTargeting({ flow, platform }: OfFlow & { platform: string }) {
  const { draft } = flow;
  if (platform === 'linkedin') {
    // One picker per facet. Spreading the old facets first keeps the picks of the other kinds when
    // one changes.
    return facets.values.map((kind) => (
      <CataloguePicker
        key={kind}
        platform={platform}
        kind={kind}
        label={facets.label(kind)}
        items={draft.facets[kind] ?? []}
        onChange={(items) => flow.change({ facets: { ...draft.facets, [kind]: items } })}
      />
    ));
  }
  // Keywords are hidden for Meta and interests for Google, so any other platform that gets this
  // far, such as X, has both.
  return (
    <>
      {platform !== 'meta' && <Keywords flow={flow} platform={platform} />}
      {platform !== 'google' && <Interests flow={flow} platform={platform} />}
      <CataloguePicker
        platform={platform}
        kind="locales"
        label={lang('Languages', 'Lugha')}
        items={draft.locales}
        onChange={(locales) => flow.change({ locales })}
      />
      {platform === 'meta' && <Placements flow={flow} />}
    </>
  );
}

export function AdSetStep({ flow }: OfFlow) {
  const { draft, fields } = flow;
  // Empty when the draft spans several platforms, which hides the targeting that just one of them
  // understands. The saved Meta audiences don't depend on it: they show whenever Meta is among the
  // platforms.
  const platform = onlyPlatform(draft);
  // The budget box belongs to this step only when `budgetStep` says 2, so that money is asked for
  // in one place.
  return (
    <>
      <FormPart title={lang('Who should see it?', 'Nani alione?')}>
        <Locations flow={flow} />
      </FormPart>
      <FormGrid columns={3}>
        <NumberField whole label={lang('Youngest age', 'Umri wa chini')} field={fields.ageMin} />
        <NumberField whole label={lang('Oldest age', 'Umri wa juu')} field={fields.ageMax} />
        <SelectField label={lang('Gender', 'Jinsia')} options={genders.options()} field={fields.gender} />
      </FormGrid>
      {platformsOf(draft).includes('meta') && <MetaAudiences flow={flow} />}
      {platform && <PlatformTargeting flow={flow} platform={platform} />}
      {budgetStep(draft) === 2 && <BudgetBox flow={flow} />}
      <FormGrid>
        <TextField
          label={adSetWord(platform)}
          placeholder={lang('Name (optional)', 'Jina (si lazima)')}
          maxLength={120}
          field={fields.setName}
        />
        <DateField
          label={lang('End date', 'Tarehe ya mwisho')}
          min={today()}
          hint={draft.endDate && formatCalendarDate(draft.endDate)}
          field={fields.endDate}
        />
      </FormGrid>
    </>
  );
}
