/*
 * Provides a search box over a remote catalogue and a row of removable chips for what was picked.
 * Typed text goes through the inner `search`, which holds back short text, calls the caller's
 * search and maps the finds to options. A pick goes to `onPick`; the picker keeps no selection
 * itself, so the caller must store it and draw it.
 */
import { type Signal, useSignal } from '@preact/signals';
import type { LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { Chip } from '#ui/form/chip.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { worded } from './failures.ts';

/**
 * Removing a chip hands `onChange` a new array without that position. Equal items thus go one at a
 * time, and the caller's list is not changed.
 */
export function ChipRow<Chosen>(props: {
  items: readonly Chosen[];
  label: (item: Chosen) => string;
  onChange: (kept: Chosen[]) => void;
}) {
  const { items, label, onChange } = props;
  if (items.length === 0) return null;
  return (
    <Row gap="tight">
      {items.map((item, index) => (
        <Chip key={index} label={label(item)} onRemove={() => onChange(items.toSpliced(index, 1))} />
      ))}
    </Row>
  );
}

interface SearchPickerProps<Found> {
  label: string;
  placeholder: string;
  search: (text: string) => Promise<Result<Found[]>>;
  describe: (found: Found) => { title: string; detail?: string | undefined; icon?: LucideIcon };
  onPick: (found: Found) => void;
  /** The shortest text that is searched for. With 0 the box lists rows before anything is typed. */
  shortest?: number;
  most?: number;
  empty?: string;
  /** Lets the caller start a search. */
  typed?: Signal<string | undefined>;
  children?: ComponentChildren;
}

/** A search of a platform's catalogue. What has been picked is drawn by the caller, as its children. */
export function SearchPicker<Found>(props: SearchPickerProps<Found>) {
  const { shortest = 2, most = 8 } = props;
  // Starts true unless `shortest` is 0, so the hint about length is ready before the first search.
  const isTooShort = useSignal(shortest > 0);

  async function search(text: string) {
    isTooShort.value = text.length < shortest;
    // Short text succeeds with no rows instead of failing, so the box shows the length hint. By
    // default "a" stops here and "ab" is searched; with 0, empty text is searched as well.
    if (isTooShort.value) return succeed([]);
    return mapResult(await worded(props.search(text)), (found) =>
      found.map((one, place) => {
        const { title, detail, icon } = props.describe(one);
        // The position serves as the value, so two finds with the same title stay distinct. The
        // find itself travels along, and a pick needs no lookup.
        return { value: String(place), label: title, sub: detail, icon, found: one };
      }),
    );
  }

  return (
    <div class="stack" data-gap="small">
      <PickerField<Option & { found: Found }>
        label={props.label}
        placeholder={props.placeholder}
        limit={most}
        search={search}
        typed={props.typed}
        noMatch={
          isTooShort.value
            ? lang(`Type at least ${shortest} letters.`, `Andika angalau herufi ${shortest}.`)
            : (props.empty ?? lang('No matches.', 'Hakuna kinacholingana.'))
        }
        value=""
        onSelect={({ found }) => props.onPick(found)}
      />
      {props.children}
    </div>
  );
}
