/*
 * Shows a code as single-digit boxes over one shared string. Each edit rewrites that string,
 * padded with blanks to CODE_LENGTH, so a digit keeps its place even when boxes before it are
 * empty.
 */
import type { Signal } from '@preact/signals';
import { useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { CODE_LENGTH } from './sign-in-flow.ts';
import './code-boxes.css';

/** One box for each digit. A pasted code spreads over them; an empty box is a blank in `code`. */
export function CodeBoxes({ code }: { code: Signal<string> }) {
  const group = useRef<HTMLDivElement>(null);
  const digits = code.value.replaceAll(/[^\d ]/g, '').padEnd(CODE_LENGTH);
  // Past the end the last box gets the focus. A place of -1, from Backspace in an empty first box,
  // finds no box and does nothing.
  const focus = (place: number) => group.current?.querySelectorAll('input')[Math.min(place, CODE_LENGTH - 1)]?.focus();

  function type(place: number, box: HTMLInputElement) {
    const typed = box.value.replaceAll(/\D/g, '');
    const written = typed || ' ';
    box.value = typed.slice(0, 1);
    // Typing 7 at place 2 of '12    ' gives '127   '. Clearing a box writes one blank, so later
    // digits do not move, and a paste running past the last box is cut.
    code.value = (digits.slice(0, place) + written + digits.slice(place + written.length)).slice(0, CODE_LENGTH);
    if (typed) focus(place + typed.length);
  }

  return (
    <div ref={group} class="code-boxes" role="group" aria-label={lang('Code', 'Msimbo')}>
      {Array.from({ length: CODE_LENGTH }, (_, place) => (
        <input
          data-otp
          inputMode="numeric"
          autocomplete={place === 0 ? 'one-time-code' : 'off'}
          aria-label={lang(`Digit ${place + 1}`, `Tarakimu ya ${place + 1}`)}
          value={digits[place]?.trim()}
          onFocus={(event) => event.currentTarget.select()}
          onInput={(event) => type(place, event.currentTarget)}
          onKeyDown={(event) => event.key === 'Backspace' && digits[place] === ' ' && focus(place - 1)}
        />
      ))}
    </div>
  );
}
