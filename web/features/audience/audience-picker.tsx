import { type ComponentChildren, Fragment } from 'preact';
import { useState } from 'preact/hooks';
import type { AudienceGroup } from '#contract/messaging/audience.ts';
import { holdsTyped } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { Badge } from '#ui/display/badge.tsx';
import { type Loadable, Loaded } from '#ui/feedback/loaded.tsx';
import type { Field } from '#ui/form/field.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { audienceSources } from './audience-groups.ts';
import './audience-picker.css';

interface ChoiceProps {
  ticked: boolean;
  onTick: (ticked: boolean) => void;
  aside: ComponentChildren;
  children: ComponentChildren;
}

export function AudienceChoice({ ticked, onTick, aside, children }: ChoiceProps) {
  return (
    <label class="audience-choice">
      <input type="checkbox" checked={ticked} onChange={(event) => onTick(event.currentTarget.checked)} />
      <span class="audience-choice-name">{children}</span>
      <span class="muted">{aside}</span>
    </label>
  );
}

interface AudiencePickerProps {
  groups: Loadable<AudienceGroup[]>;
  /** The keys of the ticked groups, which outlast a search. */
  field: Field<string[]>;
  /** When there is no group at all. */
  empty: ComponentChildren;
  noMatch?: string;
  loading?: string;
  failed?: string;
  /** Under the list: how many people the choice reaches. */
  summary?: ComponentChildren;
}

/** Audience groups to tick, under a heading for each source. */
export function AudiencePicker({ groups, field, empty, noMatch, loading, failed, summary }: AudiencePickerProps) {
  const [search, setSearch] = useState('');
  const tick = (key: string, ticked: boolean) =>
    (field.value = ticked ? [...field.value, key] : field.value.filter((other) => other !== key));
  const keys = field.value;

  function choices(all: AudienceGroup[]) {
    if (all.length === 0) return <p class="muted">{empty}</p>;
    const matching = all.filter(({ label }) => holdsTyped(label, search));
    if (matching.length === 0)
      return (
        <p class="muted">
          {noMatch ?? lang('No group matches that search.', 'Hakuna kundi linalolingana na utafutaji huo.')}
        </p>
      );

    return Array.from(
      Map.groupBy(matching, ({ source }) => source || 'other'),
      ([source, members]) => (
        <Fragment key={source}>
          <Badge tone={audienceSources.look(source).tone}>{audienceSources.label(source)}</Badge>
          {members.map(({ key, label, contacts }) => (
            <AudienceChoice
              key={key}
              ticked={keys.includes(key)}
              onTick={(ticked) => tick(key, ticked)}
              aside={formatNumber(contacts?.length ?? 0)}
            >
              {label}
            </AudienceChoice>
          ))}
        </Fragment>
      ),
    );
  }

  return (
    <Stack gap="small">
      <SearchBox value={search} onInput={setSearch} placeholder={lang('Search groups…', 'Tafuta makundi…')} />
      <div class="audience-choices" role="group" aria-label={lang('Contact groups', 'Makundi ya anwani')}>
        <Loaded resource={groups} loading={loading} failed={failed}>
          {choices}
        </Loaded>
      </div>
      <p class="muted" role="status">
        {summary}
      </p>
    </Stack>
  );
}
