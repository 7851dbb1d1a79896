/*
 * Lets a person choose one value from a fixed list, by a button that opens a menu in a popover. On
 * each render the given options become one list of values and labels, in which the bound value is
 * looked up for the button's text. `useSelectMenu` holds the open state, the query and the
 * highlighted row, and the button and the search box both hand their keys to it. A pick in the
 * menu, or in the native select that is drawn when `id` is given, ends in `control.set`.
 */
import { ChevronDown, Pin } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { classNames } from '../class-names.ts';
import { Popover } from '../overlay/popover.tsx';
import { useUniqueId } from '../use-unique-id.ts';
import { FieldFrame } from './field-frame.tsx';
import type { Binding } from './field.ts';
import { NativeSelect } from './options/native-select.tsx';
import { OptionList, rowId } from './options/option-list.tsx';
import { toOptions, type Option, type Options, type OptionValue } from './options/options.ts';
import { useSelectMenu } from './options/use-select-menu.ts';
import { useControl, type FieldProps } from './use-control.ts';

/**
 * A list of 12 options gets a search box and one of 11 does not, unless `search` says otherwise.
 */
const SEARCHABLE_FROM = 12;
/**
 * Matches narrow screens and touch devices, where focusing the search box would bring up an
 * on-screen keyboard over the menu.
 */
const KEYBOARD_WOULD_COVER = '(max-width: 640px), (pointer: coarse)';

/**
 * `NoInfer` leaves it to the binding to settle `Value`, so an option of another type is a type
 * error instead of widening the field's type.
 */
interface SelectProps<Value extends OptionValue> extends FieldProps {
  /** To let the person choose "none", include an option with the value ''. */
  options: Options<NoInfer<Value>>;
  /** Shown while the value is none of the options. */
  placeholder?: string;
  /** A search box in the menu. Long lists get one unasked. */
  search?: boolean;
  searchPlaceholder?: string;
  /** With `onPin`, each option has a pin button that makes it the default. */
  pinned?: NoInfer<Value>;
  onPin?: (value: NoInfer<Value>) => void;
  /** A mark to press at the end of an option's row, in place of the pin. Shift+Enter calls `onRowAction`. */
  rowAction?: (option: Option<NoInfer<Value>>) => ComponentChildren;
  onRowAction?: (value: NoInfer<Value>) => void;
}

/** Not a button, which an option may not contain: by keyboard, Shift+Enter pins the highlighted row. */
function PinMark({ pinned, onPin }: { pinned: boolean; onPin: () => void }) {
  return (
    <span
      class={classNames('input-button option-pin', pinned && 'is-pinned')}
      title={
        pinned
          ? lang('Default', 'Chaguo-msingi')
          : lang('Make default (Shift+Enter)', 'Weka kuwa chaguo-msingi (Shift+Enter)')
      }
      onClick={(event) => {
        // The mark sits inside an option's row, so without this the click would also reach the row
        // and count as a click on the option.
        event.stopPropagation();
        onPin();
      }}
    >
      <Pin size={14} />
    </span>
  );
}

/** One of a fixed list. To search among records, or create one, use `PickerField`. */
export function SelectField<Value extends OptionValue>(props: SelectProps<Value> & Binding<Value>) {
  const options = toOptions<Value>(props.options);
  // Gives the label for a value that `useControl` has to show as an alternative. A value that is
  // no longer among the options appears as it is.
  const control = useControl<Value>(props, {
    textOf: (value) => options.find((option) => option.value === value)?.label ?? String(value),
  });
  const listId = useUniqueId();
  const searchBox = useRef<HTMLInputElement>(null);
  // A constant of its own, since the check `onPin &&` further down would not hold inside the
  // callbacks for `props.onPin`.
  const { onPin } = props;

  // Compared strictly, so the number 1 does not find an option with '1'. With no match the button
  // shows the placeholder, or a dash. An option with the value '' does match an empty value, and
  // then its label is shown instead.
  const chosen = options.find((option) => option.value === control.value);
  // `??` and not `||`, so that `search={false}` also keeps the box away from a long list.
  const searchable = props.search ?? options.length >= SEARCHABLE_FROM;
  const menu = useSelectMenu({
    options,
    chosen,
    searchable,
    onChoose: control.set,
    onRowAction: props.onRowAction ?? onPin,
  });
  const { trigger, isOpen, rows, active } = menu;
  // The native select takes the given id, so the button needs another: 'unit' goes to the select,
  // 'unit-trigger' to the button and 'unit-val' to the text in it. On the button, `id` must stay
  // after the spread attributes, which carry the given id too.
  const triggerId = props.id ? `${props.id}-trigger` : control.attributes.id;

  // Runs after the menu is drawn or removed, when the ref is up to date. While the menu is closed
  // or has no search box the ref is empty and nothing happens.
  useLayoutEffect(() => {
    if (!matchMedia(KEYBOARD_WOULD_COVER).matches) searchBox.current?.focus({ preventScroll: true });
  }, [isOpen.value]);

  // Shared by the button and the search box, so the keys work the same wherever the focus is. The
  // focus stays there, and `aria-activedescendant` names the highlighted row. With no rows there
  // is no such row to name, so both attributes are left out.
  const listAttributes = {
    'aria-controls': rows.length > 0 ? listId : undefined,
    'aria-activedescendant': rows.length > 0 ? rowId(listId, active.value) : undefined,
    onKeyDown: menu.onKeyDown,
  };
  const searchPlaceholder = props.searchPlaceholder ?? lang('Search…', 'Tafuta…');

  return (
    <FieldFrame of={props} control={control} labelFor={triggerId}>
      <div class="vx-select">
        {props.id && (
          <NativeSelect
            id={props.id}
            options={options}
            value={control.value}
            disabled={props.disabled}
            onChoose={(option) => control.set(option.value)}
            onFocus={() => trigger.current?.focus()}
          />
        )}
        <button
          {...control.attributes}
          {...listAttributes}
          ref={trigger}
          id={triggerId}
          type="button"
          class="input-box vx-select-trigger"
          role="combobox"
          aria-haspopup="listbox"
          aria-expanded={isOpen.value}
          onClick={isOpen.value ? menu.close : menu.open}
        >
          <span id={props.id && `${props.id}-val`} class={classNames('vx-select-label', !chosen && 'is-placeholder')}>
            {chosen?.label ?? props.placeholder ?? '—'}
          </span>
          <ChevronDown size={16} />
        </button>
      </div>
      {isOpen.value && (
        <Popover anchor={trigger} class="option-menu vx-select-menu" matchWidth onClose={() => (isOpen.value = false)}>
          {searchable && (
            <input
              {...listAttributes}
              ref={searchBox}
              class="vx-select-search-input"
              autocomplete="off"
              aria-label={searchPlaceholder}
              placeholder={searchPlaceholder}
              value={menu.query.value}
              onInput={(event) => menu.filter(event.currentTarget.value)}
            />
          )}
          <OptionList<Option<Value>>
            id={listId}
            label={lang('Options', 'Chaguo')}
            rows={rows}
            active={active.value}
            chosen={control.value}
            rowAction={
              props.rowAction ??
              (onPin && ((row) => <PinMark pinned={row.value === props.pinned} onPin={() => onPin(row.value)} />))
            }
            onChoose={menu.choose}
          />
          {rows.length === 0 && <div class="option-note">{lang('No matches', 'Hakuna kinacholingana')}</div>}
        </Popover>
      )}
    </FieldFrame>
  );
}
