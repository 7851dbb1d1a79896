import { type Signal, useSignal } from '@preact/signals';
import { ChevronsUpDown } from 'lucide-preact';
import type { ComponentChildren, Ref, RefObject } from 'preact';
import { useContext, useEffect, useRef } from 'preact/hooks';
import { plainLetters } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import { Button } from '../../actions/button.tsx';
import { classNames } from '../../class-names.ts';
import { WORDS } from '../../common-words.ts';
import { Popover } from '../../overlay/popover.tsx';
import { useUniqueId } from '../../use-unique-id.ts';
import { useFittingPlaceholder } from '../fitting-placeholder.ts';
import { FormContext } from '../form-context.ts';
import { followEdits } from '../late-choice.ts';
import { isInRows, isOnlyField } from '../next-box.ts';
import { holdSave } from '../save-hold.ts';
import type { Control, FieldProps } from '../use-control.ts';
import { keepFocus, OptionList, rowId, stepRow } from './option-list.tsx';
import { endsPhone, hasPhone, isMeant, isNamed, onlyMatch, type Option } from './options.ts';
import { type PickerText, usePickerText } from './picker-text.ts';
import type { OptionSource, useOptionSource } from './use-option-source.ts';

const DEFAULT_LIMIT = 80;

/** What the three kinds of picker have in common. */
export interface PickerProps<Item> extends FieldProps, OptionSource<Item> {
  placeholder?: string;
  /** In place of "No matches". */
  noMatch?: string;
  /** The same, while nothing is typed. */
  noRecords?: string;
  /** In place of "Loading…". */
  loadingText?: string;
  /** The most rows shown at once. */
  limit?: number;
  /** Offers a row that creates what was typed. Resolves with the new option, or nothing. */
  create?: ((typed: string) => Option | undefined | Promise<Option | undefined>) | undefined;
  /** Offers it only where nothing matches. */
  createsUnmatched?: boolean;
  /** Offers that row before anything is typed, too. */
  createsUnnamed?: boolean;
  /** In place of “Create …”. */
  createLabel?: (typed: string) => string | undefined;
  autoFocus?: boolean;
  inputRef?: Ref<HTMLInputElement>;
  /** Names people, or their documents: whole words of a name stand for the only one who has them, and no part of one. */
  ofPeople?: boolean | undefined;
  /** The box was left, or Enter pressed in it, and what its text stands for has been chosen. */
  onSettled?: (() => void) | undefined;
  /** What is being typed. A caller that sets it starts a search. */
  typed?: Signal<string | undefined> | undefined;
}

interface ComboboxProps<Item extends Option> {
  of: PickerProps<Item>;
  attributes: Control<unknown>['attributes'];
  /** With this, a text that is no choice stays in the box when it is left. */
  entry?: PickerText | undefined;
  source: ReturnType<typeof useOptionSource<Item>>;
  /** What the box shows while nothing is being typed. */
  text: string;
  chosen?: string;
  /** Values that are not offered. */
  taken?: readonly string[];
  /** Typed text is an answer in itself, so Enter does not take the first match unasked. */
  freeText?: boolean | undefined;
  /** With free text, Enter takes the first match after all. It never takes the create row. */
  prefersMatch?: boolean;
  /** A part of a name never stands for the only match. So it is unless the box is `ofPeople`. */
  exactly?: boolean | undefined;
  chips?: ComponentChildren;
  onType?: (text: string) => void;
  /** `item` is absent for an option that was just created. `isTyped` says that its name was typed, and the box left. */
  onChoose: (option: Option, item?: Item, isTyped?: boolean) => void;
  /**
   * The box was left with typed text in it and nothing chosen. Answers whether that made a choice after all. Without it,
   * the option of that name is taken.
   */
  onLeave?: (text: string, highlighted: Item | undefined) => boolean;
  onBackspaceWhenEmpty?: () => void;
}

/** A text that was left in a box while its list was still on the way. The form around it waits for that, too. */
function useLeftText(isAwaited: Signal<boolean>) {
  const form = useContext(FormContext);
  const left = useRef<{ text: string; settle: () => void; edits: ReturnType<typeof followEdits> } | undefined>(
    undefined,
  );

  function take() {
    const waited = left.current;
    left.current = undefined;
    isAwaited.value = false;
    return waited;
  }

  function forget() {
    const waited = take();
    waited?.edits.stop();
    waited?.settle();
  }
  useEffect(() => forget, []);

  const hold = (choice: Promise<void>) => form && holdSave(form, choice);

  return {
    left,
    forget,
    hold,
    keep(text: string) {
      forget();
      const { promise, resolve } = Promise.withResolvers<void>();
      left.current = { text, settle: resolve, edits: followEdits() };
      isAwaited.value = true;
      hold(promise);
    },
    /** The list is here. What was entered elsewhere meanwhile stays. */
    chooseLate(choice: () => unknown) {
      const waited = take();
      void waited?.edits.choose(choice).finally(waited.settle);
    },
  };
}

/** Makes the choices of a box. A slip in the name of what is chosen, once corrected, changes nothing beside the box. */
function useChoice<Item extends Option>(box: ComboboxProps<Item>, anchor: RefObject<HTMLElement | null>) {
  const form = useContext(FormContext);
  const last = useRef<Option | undefined>(undefined);
  const typedOver = useRef<{ value: string; edits: ReturnType<typeof followEdits> } | undefined>(undefined);

  function take() {
    const former = typedOver.current;
    typedOver.current = undefined;
    former?.edits.stop();
    return former;
  }
  useEffect(() => () => void take(), []);

  return {
    /** The first key over what the box shows. */
    begin() {
      take();
      const value = last.current && isNamed(last.current, box.text) ? last.current.value : box.chosen;
      if (!form || !value || !box.text) return;
      const others = [...form.mounted].map(({ control }) => control);
      typedOver.current = { value, edits: followEdits(anchor.current, others) };
    },
    make(...[option, item, isTyped]: Parameters<typeof box.onChoose>) {
      const former = take();
      last.current = option;
      const choice = () => box.onChoose(option, item, isTyped);
      return former?.value === option.value ? former.edits.chooseAgain(choice) : choice();
    },
  };
}

/** What the box offers for the text that is typed, and what each key does with it. */
function useMatches<Item extends Option>({ of: props, source, ...box }: ComboboxProps<Item>) {
  const anchor = useRef<HTMLDivElement>(null);
  const ownEntry = usePickerText(props);
  const { typed, isOpen, isAwaited } = box.entry ?? ownEntry;
  const isCreating = useRef(false);
  const choice = useChoice({ of: props, source, ...box }, anchor);
  const { left, keep, forget, hold, chooseLate } = useLeftText(isAwaited);
  const movedTo = useSignal<number | undefined>(undefined);

  const query = typed.value?.trim() ?? '';
  const { taken } = box;
  const offered = () => (taken ? source.all.filter(({ value }) => !taken.includes(value)) : source.all);
  const hits = isOpen.value || query ? source.matches(offered(), query, props.limit ?? DEFAULT_LIMIT) : [];
  const mayCreate = props.create && (query || props.createsUnnamed);
  // While matches may still arrive, a hasty tap or Enter must not create a twin.
  const isSearching = source.loading && query !== '';
  const isKnown = props.createsUnmatched ? hits.length > 0 : hits.some((hit) => isNamed(hit, query));
  const canCreate = mayCreate && !isSearching && !isKnown;
  const createLabel = props.createLabel?.(query) ?? lang(`Create “${query}”`, `Unda “${query}”`);
  const createRow = canCreate ? { value: '', label: createLabel } : undefined;
  const rows: Option[] = createRow ? [...hits, createRow] : hits;
  const firstRow = query && (!box.freeText || box.prefersMatch) ? stepRow(box.freeText ? hits : rows, -1, 1) : -1;
  const active = movedTo.value ?? firstRow;

  const askedFor = useRef<string | undefined>(undefined);

  function open() {
    isOpen.value = true;
    movedTo.value = undefined;
    askedFor.current = typed.value;
    source.want(typed.value ?? '');
  }

  // A text that was put here. One that was typed here may have been left already, when this comes to run.
  useEffect(() => {
    if (!typed.value || isOpen.peek() || typed.value === askedFor.current) return;
    anchor.current?.querySelector('input')?.focus();
    open();
  }, [typed.value]);

  function close() {
    isOpen.value = false;
    typed.value = undefined;
  }

  async function createTyped() {
    isOpen.value = false;
    isCreating.current = true;
    const { promise, resolve } = Promise.withResolvers<void>();
    hold(promise);
    try {
      const created = await props.create?.(query);
      if (created || !box.entry) close();
      if (!created) return;
      source.forget();
      void choice.make(created);
    } finally {
      isCreating.current = false;
      resolve();
    }
  }

  async function choose(row: Option) {
    if (row === createRow) return createTyped();
    close();
    return choice.make(row, hits[rows.indexOf(row)]);
  }

  /** Whether what is typed next takes the place of what the box shows. The user's own words are gone on with. */
  function isReplaced(): boolean {
    if (!box.freeText || props.ofPeople) return true;
    return source.matches(offered(), box.text, Infinity).some((option) => isNamed(option, box.text));
  }

  function namedBy(text: string, among = text ? source.matches(offered(), text, Infinity) : []): Item | undefined {
    // Of an earlier search, a part of a name may have found somebody else.
    const exactly = source.loading || (box.exactly ?? !props.ofPeople);
    const isReached = (option: Item) => hasPhone(option, text) || (props.ofPeople && endsPhone(option, text));
    const [reached, ...others] = exactly ? [] : among.filter(isReached);
    return onlyMatch(among, text, { exactly, inWords: props.ofPeople }) ?? (others.length === 0 ? reached : undefined);
  }

  /** Takes the option that the text names. */
  function chooseNamed(text: string): boolean {
    const named = namedBy(text);
    if (!named) return false;
    close();
    void choice.make(named, named, true);
    return true;
  }

  /** Takes what a text that was left in the box stands for. */
  function chooseLeft(text: string): boolean {
    if (!box.onLeave) return chooseNamed(text);
    const highlighted = hits[active] ?? hits[stepRow(hits, -1, 1)];
    const meant = props.ofPeople ? namedBy(text) : [highlighted].find((row) => row && isMeant(row, text));
    const isChosen = box.onLeave(text, movedTo.value === undefined ? meant : highlighted);
    if (isChosen) close();
    return isChosen;
  }

  function leave() {
    const text = typed.value?.trim();
    isOpen.value = false;
    if (text === undefined || isCreating.current || chooseLeft(text)) return;
    if (source.loading && text) keep(text);
    if (!box.entry || !text) close();
  }

  /** Not when the person only looks at another window, nor before the list of the text has come. */
  function finish() {
    leave();
    if (document.hasFocus() && !left.current && !isCreating.current) props.onSettled?.();
  }

  // The list of a text that was left in the box has arrived.
  useEffect(() => {
    const text = left.current?.text;
    if (text === undefined || source.loading) return;
    if (plainLetters(typed.peek() ?? box.text).trim() === plainLetters(text)) {
      chooseLate(() => {
        chooseLeft(text);
        props.onSettled?.();
      });
    } else forget();
  });

  // Another field, or a scan, has made the choice.
  useEffect(() => {
    if (box.chosen && !isOpen.peek()) close();
  }, [box.chosen]);

  function onKeyDown(event: KeyboardEvent) {
    const activeRow = isOpen.value ? rows[active] : undefined;
    const isSure = activeRow && (movedTo.value !== undefined || isNamed(activeRow, query));
    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault();
      if (isOpen.value) movedTo.value = stepRow(rows, active, event.key === 'ArrowDown' ? 1 : -1);
      else open();
    } else if (event.key === 'Enter' && isSearching && !box.freeText && !isSure) {
      event.preventDefault();
      keep(query);
    } else if (event.key === 'Enter' && activeRow) {
      if (activeRow === createRow || !isInRows(event)) event.preventDefault();
      void choose(activeRow);
    } else if (event.key === 'Enter') {
      // With its list open, the key belongs to the box, and only the next one to the form. A new word that is all the
      // form asks for is the answer at once.
      const isAnswer = isInRows(event) || (hits.length === 0 && !source.loading && isOnlyField(event));
      if (isOpen.value && !isAnswer) event.preventDefault();
      finish();
    } else if (event.key === 'Escape' && isOpen.value) {
      event.preventDefault();
      if (box.entry && !box.chosen) isOpen.value = false;
      else close();
    } else if (event.key === 'Backspace' && !typed.value) {
      box.onBackspaceWhenEmpty?.();
    }
  }

  function note() {
    if (source.loading) return hits.length === 0 && (props.loadingText ?? WORDS.loading());
    const noMatch = query ? props.noMatch : (props.noRecords ?? props.noMatch);
    if (noMatch && hits.length === 0) return source.failure ?? noMatch;
    // Of people, a part of the only name is not enough, so the text stays although somebody is listed.
    const isPartOfName = box.freeText && props.ofPeople && query && hits.length > 0 && !namedBy(query, hits);
    if (source.failure || (rows.length > 0 && !isPartOfName)) return source.failure;
    return box.freeText && query
      ? lang(`“${query}” will be used`, `“${query}” itatumika`)
      : lang('No matches', 'Hakuna kinacholingana');
  }

  const isLeftOver = box.entry !== undefined && !isOpen.value && query !== '';
  return {
    anchor,
    typed,
    isOpen,
    isLeftOver,
    isReplaced,
    rows,
    active,
    createRow,
    open,
    choose,
    leave,
    finish,
    forget,
    begin: choice.begin,
    onKeyDown,
    note,
  };
}

/** A search box with its list of matches and its create row. */
export function Combobox<Item extends Option>(box: ComboboxProps<Item>) {
  const { of: props } = box;
  const listId = useUniqueId();
  const { anchor, typed, isOpen, rows, active, createRow, open, forget, ...matches } = useMatches(box);
  const hasRows = isOpen.value && rows.length > 0;
  const placeholder = props.placeholder ?? lang('Search…', 'Tafuta…');
  useFittingPlaceholder(anchor, placeholder);
  return (
    <>
      <div ref={anchor} class={classNames('input-box vx-picker', Boolean(box.chips) && 'has-chips')}>
        {box.chips}
        <input
          {...box.attributes}
          ref={props.inputRef}
          class="vx-picker-search"
          role="combobox"
          autocomplete="off"
          spellcheck={false}
          autofocus={props.autoFocus}
          aria-autocomplete="list"
          aria-expanded={hasRows}
          aria-controls={hasRows ? listId : undefined}
          aria-activedescendant={hasRows ? rowId(listId, active) : undefined}
          placeholder={placeholder}
          value={typed.value ?? box.text}
          // Not on every focus: a dialog's first field would open its list over the form.
          onClick={(event) => {
            if (isOpen.value) return;
            if (matches.isReplaced()) event.currentTarget.select();
            open();
          }}
          onKeyUp={(event) => event.key === 'Tab' && open()}
          onInput={(event) => {
            if (typed.value === undefined) matches.begin();
            typed.value = event.currentTarget.value;
            forget();
            box.onType?.(typed.value);
            open();
          }}
          onKeyDown={matches.onKeyDown}
          onBlur={matches.finish}
        />
        <ChevronsUpDown class="picker-mark" size={14} />
        {isOpen.value && (
          <Popover
            anchor={anchor}
            class="option-menu vx-picker-results open"
            matchWidth
            sparesFooter={box.freeText}
            onClose={matches.leave}
          >
            <OptionList
              id={listId}
              label={lang('Matches', 'Vinavyolingana')}
              rows={rows}
              active={active}
              chosen={box.chosen}
              createRow={createRow}
              onChoose={(row) => void matches.choose(row)}
            />
            {matches.note() && (
              <div class="option-note" role="status" onMouseDown={keepFocus}>
                {matches.note()}
              </div>
            )}
          </Popover>
        )}
      </div>
      {matches.isLeftOver && createRow && (
        <div>
          <Button variant="link" size="small" onClick={() => matches.choose(createRow)}>
            {createRow.label}
          </Button>
        </div>
      )}
    </>
  );
}
