/*
 * Takes a colour as typed text, from the browser's palette or from a row of swatches, and keeps it
 * in one notation. The text box works through the attributes of `useParsedControl`, while palette
 * and swatches hand their colour to its `take`, so the three share one control.
 */
import { lang } from '#core/language.ts';
import { FieldFrame, InputBox } from '../field-frame.tsx';
import type { Binding } from '../field.ts';
import type { FieldProps } from '../use-control.ts';
import { useParsedControl } from '../use-parsed-control.ts';
import '../choice.css';

const SIX_DIGITS = /^#?[\da-f]{6}$/i;

function parseColour(text: string): string | undefined {
  // The # may be missing and capitals are lowered, so ' #1B2E5A ' is read as '#1b2e5a'.
  const digits = text.trim().replace(/^#/, '').toLowerCase();
  // The short notation doubles each digit: 'f0a' gives '#ff00aa'.
  if (/^[\da-f]{3}$/.test(digits)) return `#${digits.replace(/./g, '$&$&')}`;
  return SIX_DIGITS.test(digits) ? `#${digits}` : undefined;
}

/** Holds "#rrggbb", or empty text. */
export function ColourField(props: FieldProps & Binding<string> & { swatches?: readonly string[] }) {
  const { control, inputAttributes, take } = useParsedControl<string>(props, {
    empty: '',
    parse: parseColour,
    format: (colour) => colour,
    // Three digits can be read but are not complete, since 'abc' may be the start of 'abcdef'.
    isComplete: (text) => SIX_DIGITS.test(text),
    unreadableMessage: () => lang('Enter a colour such as #1b2e5a.', 'Weka rangi kama #1b2e5a.'),
    problem: () => undefined,
  });

  // A colour input cannot be empty, so it shows black for a value that is no colour; the value
  // itself stays as it is.
  const palette = (
    <input
      type="color"
      class="colour-well"
      aria-label={lang('Palette', 'Paleti')}
      disabled={props.disabled}
      value={parseColour(control.value) ?? '#000000'}
      onInput={(event) => take(event.currentTarget.value, true)}
    />
  );

  return (
    <FieldFrame of={props} control={control}>
      <InputBox prefix={palette}>
        <input {...inputAttributes} spellcheck={false} placeholder="#rrggbb" />
      </InputBox>
      {props.swatches && (
        <div class="colour-swatches">
          {props.swatches.map((swatch) => (
            <button
              key={swatch}
              type="button"
              style={{ background: swatch }}
              aria-label={swatch}
              aria-pressed={swatch.toLowerCase() === control.value.toLowerCase()}
              disabled={props.disabled}
              onClick={() => take(swatch, true)}
            />
          ))}
        </div>
      )}
    </FieldFrame>
  );
}
