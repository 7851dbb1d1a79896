/*
 * Edits the description under a line's name, with a button for bullets and one that expands the
 * box. The text belongs to the row, so typing, the bullet button and Enter all report it through
 * onChange. The last two go through edit, which hands the box's text and selection to a function
 * from detail-bullets and puts its answer back. Whether the box is expanded is kept here alone.
 */
import { useSignal } from '@preact/signals';
import { List, Maximize2, Minimize2 } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { keepFocus } from '#ui/form/options/option-list.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { continueBullet, type TextEdit, toggleBullets } from './detail-bullets.ts';
import type { ItemRow } from './sheet-row.ts';

interface LineDetailProps {
  row: ItemRow;
  /** Somebody asked for it, to write there. */
  isAsked: boolean;
  onChange: (changes: Partial<ItemRow>) => void;
}

/** The text printed under a line's name. */
export function LineDetail({ row, isAsked, onChange }: LineDetailProps) {
  const box = useRef<HTMLTextAreaElement>(null);
  const isExpanded = useSignal(false);

  // The empty list makes this run once, when the box first appears. A later change of isAsked does
  // not pull the focus here.
  useEffect(() => {
    if (isAsked) box.current?.focus();
  }, []);

  // Tells whether anything was rewritten. On false the text is untouched, and the key handler lets
  // Enter make its ordinary line break.
  function edit(rewrite: (current: TextEdit) => TextEdit | null): boolean {
    const area = box.current;
    // Text and selection are both read from the box, so that the offsets fit the text. With the
    // caret at 6, the end of "• Grey", Enter adds a break and a new bullet and puts the caret at
    // 9.
    const next = area && rewrite({ text: area.value, start: area.selectionStart, end: area.selectionEnd });
    if (!next) return false;
    // The caret can only be placed in text that is already there.
    area.value = next.text;
    area.setSelectionRange(next.start, next.end);
    area.focus();
    // Setting a textarea's value from code fires no input event, so the row would not learn of the
    // new text without this call.
    onChange({ detail: next.text });
    return true;
  }

  return (
    <div class={classNames('line-detail', isExpanded.value && 'is-expanded')}>
      <textarea
        ref={box}
        rows={1}
        aria-label={WORDS.description()}
        placeholder={lang('Add a description', 'Ongeza maelezo')}
        value={row.detail}
        onInput={(event) => onChange({ detail: event.currentTarget.value })}
        onKeyDown={(event) =>
          event.key === 'Enter' && !event.shiftKey && edit(continueBullet) && event.preventDefault()
        }
      />
      <div class="line-detail-tools" onMouseDown={keepFocus}>
        <IconButton icon={List} size="small" label={lang('Bullets', 'Orodha')} onClick={() => edit(toggleBullets)} />
        <IconButton
          icon={isExpanded.value ? Minimize2 : Maximize2}
          size="small"
          label={lang('Expand', 'Panua')}
          aria-pressed={isExpanded.value}
          onClick={() => (isExpanded.value = !isExpanded.value)}
        />
        {row.facts.productId && (
          <span
            title={lang(
              'Update this item so every future document starts with this wording',
              'Sasisha bidhaa hii ili kila hati ijayo ianze na maelezo haya',
            )}
          >
            <CheckboxField
              label={lang('Save to item', 'Hifadhi kwenye bidhaa')}
              value={row.saveDetailToItem}
              onChange={(saveDetailToItem) => onChange({ saveDetailToItem })}
            />
          </span>
        )}
      </div>
    </div>
  );
}
