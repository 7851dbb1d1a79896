/*
 * Offers text and background colours in one popover, which either of two toolbar buttons opens. A
 * press on a swatch or a reset button notes the colour for its command, closes the popover and
 * hands both to `onPick`, where the caller does the colouring. What is noted serves the display
 * alone: it is the last pick made here, and does not follow the colour of the text at the cursor.
 */
import { useSignal } from '@preact/signals';
import { Baseline, Highlighter } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '../../actions/button.tsx';
import { Popover } from '../../overlay/popover.tsx';
import './colour-palette.css';

// Fixed colours, not tokens: they travel with the text to readers who have no theme of ours.
const SWATCHES = [
  '#000000 #434343 #666666 #999999 #cccccc #ffffff',
  '#e53935 #fb8c00 #fdd835 #43a047 #1e88e5 #8e24aa',
  '#ffcdd2 #ffe0b2 #fff9c4 #c8e6c9 #bbdefb #e1bee7',
  '#ef9a9a #ffcc80 #fff176 #a5d6a7 #90caf9 #ce93d8',
  '#b71c1c #e65100 #f9a825 #1b5e20 #0d47a1 #4a148c',
].flatMap((row) => row.split(' '));

/**
 * Both are command names of the browser's `execCommand`.
 */
export type ColourCommand = 'foreColor' | 'hiliteColor';

/** A press must leave the text selected. */
const keepSelection = (event: Event) => event.preventDefault();

/** Two toolbar buttons that open swatches for the text and its background. An empty colour means the default. */
export function ColourPalette({ onPick }: { onPick: (command: ColourCommand, colour: string) => void }) {
  const anchor = useRef<HTMLSpanElement>(null);
  const isOpen = useSignal(false);
  // One colour per command, so that picking a background leaves the mark for the text colour
  // alone.
  const chosen = useSignal({ foreColor: '', hiliteColor: '' });
  // `as const` keeps each `command` a literal type. As a plain string it could neither be passed
  // to `choice` nor index `chosen`.
  const columns = [
    {
      command: 'foreColor',
      icon: Baseline,
      name: lang('Text colour', 'Rangi ya maandishi'),
      reset: lang('Default', 'Ya kawaida'),
    },
    {
      command: 'hiliteColor',
      icon: Highlighter,
      name: lang('Background', 'Rangi ya nyuma'),
      reset: lang('No highlight', 'Bila rangi'),
    },
  ] as const;

  // What swatches and reset buttons have in common. Stopping the default of the mouse press keeps
  // the focus where it was; the click still follows.
  function choice(command: ColourCommand, colour: string) {
    return {
      'aria-pressed': chosen.value[command] === colour,
      onMouseDown: keepSelection,
      onClick() {
        // A new object, because a signal tells its readers only when its value is replaced.
        // Changing the key in place would leave the stripe and the pressed state as they were.
        chosen.value = { ...chosen.value, [command]: colour };
        isOpen.value = false;
        onPick(command, colour);
      },
    };
  }

  // The popover shows both columns, so the two buttons share one open state, and it hangs on the
  // span around them rather than on either button.
  return (
    <span ref={anchor} class="colour-tools">
      {columns.map(({ command, icon, name }) => (
        <IconButton
          icon={icon}
          size="small"
          label={name}
          style={chosen.value[command] && { boxShadow: `inset 0 -3px ${chosen.value[command]}` }}
          aria-expanded={isOpen.value}
          onMouseDown={keepSelection}
          onClick={() => (isOpen.value = !isOpen.value)}
        />
      ))}
      {isOpen.value && (
        <Popover anchor={anchor} class="colour-palette" onClose={() => (isOpen.value = false)}>
          {columns.map(({ command, name, reset }) => (
            <div class="colour-column" role="group" aria-label={name}>
              <small class="muted">{name}</small>
              {SWATCHES.map((colour) => (
                <button
                  type="button"
                  class="colour-swatch"
                  title={colour}
                  aria-label={colour}
                  style={{ background: colour }}
                  {...choice(command, colour)}
                />
              ))}
              <Button size="small" {...choice(command, '')}>
                {reset}
              </Button>
            </div>
          ))}
        </Popover>
      )}
    </span>
  );
}
