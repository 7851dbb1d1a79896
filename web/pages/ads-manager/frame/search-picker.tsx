import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { Spinner } from '#ui/feedback/spinner.tsx';
import { Chip } from '#ui/form/chip.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { friendlyError } from './failures.ts';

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
  describe: (found: Found) => { title: string; detail?: string | undefined; leading?: ComponentChildren };
  onPick: (found: Found) => void;
  /** The shortest text that is searched for. With 0 the box lists rows as soon as it has the focus. */
  shortest?: number;
  most?: number;
  pauseMs?: number;
  empty?: string;
  /** Lets the caller start a search. */
  text?: { value: string };
  children?: ComponentChildren;
}

/** A search of a platform's catalogue. What has been picked is drawn by the caller, as its children. */
export function SearchPicker<Found>(props: SearchPickerProps<Found>) {
  const { shortest = 2, most = 8, pauseMs = 280 } = props;
  const ownText = useSignal('');
  const text = props.text ?? ownText;
  const isBrowsing = useSignal(false);
  const outcome = useSignal<Result<Found[]> | undefined>(undefined);
  const box = useRef<HTMLInputElement>(null);
  const query = text.value.trim();
  const isSearching = query ? query.length >= shortest : shortest === 0 && isBrowsing.value;

  useEffect(() => {
    outcome.value = undefined;
    let isLatest = isSearching;
    const timer = setTimeout(async () => {
      const found = isLatest && (await props.search(query));
      if (found && isLatest) outcome.value = found;
    }, pauseMs);
    return () => {
      isLatest = false;
      clearTimeout(timer);
    };
  }, [query, isSearching]);

  function pick(found: Found) {
    props.onPick(found);
    box.current?.focus();
    text.value = '';
    isBrowsing.value = false;
  }

  /** Moving on to another field closes the list. Safari names no field when a row is pressed. */
  function leave({ currentTarget, relatedTarget }: FocusEvent) {
    const stays =
      currentTarget instanceof Node && relatedTarget instanceof Node && currentTarget.contains(relatedTarget);
    if (relatedTarget && !stays) isBrowsing.value = false;
  }

  const result = isSearching ? outcome.value : undefined;
  return (
    <div class="stack" data-gap="small" onFocusOut={leave}>
      <div onFocusIn={() => (isBrowsing.value = true)}>
        <TextField
          label={props.label}
          placeholder={props.placeholder}
          field={text}
          inputRef={box}
          suffix={isSearching && !result && <Spinner />}
        />
      </div>
      {result && !result.ok && <Text tone="danger">{friendlyError(result)}</Text>}
      {result?.ok && result.data.length === 0 && (
        <Text tone="neutral">{props.empty ?? lang('No matches.', 'Hakuna kinacholingana.')}</Text>
      )}
      {result?.ok && result.data.length > 0 && (
        <ItemList label={props.label}>
          {result.data.slice(0, most).map((found, index) => (
            <Item key={index} {...props.describe(found)} onClick={() => pick(found)} />
          ))}
        </ItemList>
      )}
      {props.children}
    </div>
  );
}
