/*
 * Draws the studio's panels for shape and border, logo, date, and ink. Each one opens the shared
 * studio.spec with fieldsOf, does the same for a nested record such as border, and binds the
 * resulting fields to controls, so a change goes into the design at once with no save step here.
 * The slider ranges for width, height, tilt, ink strength and texture equal the limits in
 * normalizeSpec; change them together, or a slider will offer values that are then clamped.
 */
import { Shuffle, Upload } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { blobToBase64 } from '#core/files/base64.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { fieldsOf } from '#ui/form/field.ts';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { CheckboxField, SwitchField } from '#ui/form/tick-field.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { formatSealDate, SEAL_DATE_FORMATS } from '../seal-date.ts';
import { asPercent, Slider } from './controls.tsx';
import type { Studio } from './studio-state.ts';

/**
 * All but the last are the inks that the presets use, written in small letters.
 */
const INKS = ['#1f3a93', '#14204a', '#1a1a1a', '#b3222a', '#0f6b4f', '#5b2a86'];
/**
 * Applies to the file itself; base64 adds a third, so a file at the limit puts about 2 MB of text
 * into the design.
 */
const LARGEST_ICON = 1.5 * MEGABYTE;

interface PanelProps {
  studio: Studio;
}

/**
 * Shows a slider only where its value counts. A circle has no height slider because normalizeSpec
 * copies the width, corners belong to the rounded box, and the ring gap needs the inner ring.
 * Hiding a slider does not clear its value.
 */
export function ShapePanel({ studio }: PanelProps) {
  const { shape, w, h, border } = fieldsOf(studio.spec);
  // The border is a record inside the design, so its field is opened in turn to give each property
  // a field of its own.
  const { style, width, gap, inner, innerGap, radius } = fieldsOf(border);
  return (
    <Stack>
      <Segmented
        label={lang('Shape', 'Umbo')}
        value={shape.value}
        onChange={(next) => (shape.value = next)}
        options={[
          { value: 'rect', label: lang('Box', 'Kisanduku') },
          { value: 'rounded', label: lang('Rounded', 'Pembe laini') },
          { value: 'oval', label: lang('Oval', 'Yai') },
          { value: 'circle', label: lang('Circle', 'Duara') },
        ]}
      />
      <Slider label={lang('Width', 'Upana')} field={w} range={[120, 700, 5]} />
      {shape.value !== 'circle' && <Slider label={lang('Height', 'Kimo')} field={h} range={[80, 700, 5]} />}
      {shape.value === 'rounded' && <Slider label={lang('Corners', 'Pembe')} field={radius} range={[2, 60, 1]} />}
      <SelectField
        label={lang('Border', 'Mpaka')}
        field={style}
        options={[
          { value: 'double', label: lang('Double', 'Mistari miwili') },
          { value: 'single', label: lang('Single', 'Mstari mmoja') },
          { value: 'thickThin', label: lang('Thick, then thin', 'Mnene, kisha mwembamba') },
          { value: 'thinThick', label: lang('Thin, then thick', 'Mwembamba, kisha mnene') },
          { value: 'dashed', label: lang('Dashed', 'Vistari') },
          { value: 'none', label: lang('None', 'Hakuna') },
        ]}
      />
      <Slider label={lang('Line width', 'Unene wa mstari')} field={width} range={[1, 10, 0.5]} />
      <Slider label={lang('Gap', 'Nafasi')} field={gap} range={[0, 16, 1]} />
      <CheckboxField label={lang('Inner ring', 'Pete ya ndani')} field={inner} />
      {inner.value && <Slider label={lang('Ring gap', 'Nafasi ya pete')} field={innerGap} range={[0, 30, 1]} />}
    </Stack>
  );
}

export function LogoPanel({ studio }: PanelProps) {
  const { logo } = fieldsOf(studio.spec);
  const { slot, size, mono } = fieldsOf(logo);
  // The file input is hidden, and the visible button opens it through this reference.
  const chooser = useRef<HTMLInputElement>(null);

  // Puts the chosen picture into the design as a data URL, so the design carries its logo with it
  // and needs no separate upload. A file that is too large leaves the design as it was.
  async function pickLogoFile(input: HTMLInputElement) {
    const [file] = input.files ?? [];
    // Browsers report a change only when the selection differs, so clearing it lets the same file
    // be chosen twice running. The file must be taken out first, because clearing also empties the
    // list.
    input.value = '';
    // Nothing was chosen, so the present logo stays.
    if (!file) return;
    if (file.size > LARGEST_ICON) return vxAlert(lang('Icon must be under 1.5 MB.', 'Nembo iwe chini ya MB 1.5.'));
    const url = `data:${file.type};base64,${await blobToBase64(file)}`;
    // The record is read after the wait, so a size changed while the file was being encoded is
    // kept. Address and place are set in one write, and a logo that was switched off moves to the
    // centre, since it would otherwise stay invisible after the upload.
    logo.value = { ...logo.value, url, slot: slot.value === 'none' ? 'center' : slot.value };
  }

  return (
    <Stack>
      <Row>
        <Button icon={Upload} onClick={() => chooser.current?.click()}>
          {lang('Upload an icon', 'Pakia nembo')}
        </Button>
        <input
          ref={chooser}
          type="file"
          accept="image/png,image/webp,image/svg+xml"
          hidden
          onChange={(event) => void pickLogoFile(event.currentTarget)}
        />
      </Row>
      <Segmented
        label={lang('Place of the logo', 'Mahali pa nembo')}
        value={slot.value}
        onChange={(next) => (slot.value = next)}
        options={[
          { value: 'none', label: lang('No logo', 'Bila nembo') },
          { value: 'center', label: lang('Centred', 'Katikati') },
          { value: 'inline', label: lang('Beside the date', 'Kando ya tarehe') },
        ]}
      />
      <Slider label={lang('Size', 'Ukubwa')} field={size} range={[16, 120, 1]} />
      <CheckboxField label={lang('Print it in the ink colour', 'Ichapishe kwa rangi ya wino')} field={mono} />
    </Stack>
  );
}

export function DatePanel({ studio }: PanelProps) {
  // The date is nested in the design, hence the two calls. Each format is labelled with the chosen
  // day printed in it, such as 04/08/2026, and with today when the day is empty, so the list
  // previews what the seal will show.
  const { show, value, format, size, spacing, bold, box } = fieldsOf(fieldsOf(studio.spec).date);
  return (
    <Stack>
      <SwitchField label={lang('Show a date', 'Onyesha tarehe')} field={show} />
      <FormGrid>
        <DateField
          label={WORDS.date()}
          field={value}
          hint={lang('Empty: the day you download it', 'Tupu: siku utakayoupakua')}
        />
        <SelectField
          label={lang('Format', 'Mpangilio')}
          field={format}
          options={SEAL_DATE_FORMATS.map((option) => ({ value: option, label: formatSealDate(value.value, option) }))}
        />
      </FormGrid>
      <Slider label={lang('Size', 'Ukubwa')} field={size} range={[8, 30, 0.5]} />
      <Slider label={lang('Letter spacing', 'Nafasi ya herufi')} field={spacing} range={[0, 6, 0.1]} />
      <Row gap="large">
        <CheckboxField label={lang('Bold', 'Nzito')} field={bold} />
        <CheckboxField label={lang('In a frame', 'Ndani ya fremu')} field={box} />
      </Row>
    </Stack>
  );
}

export function InkPanel({ studio }: PanelProps) {
  const { ink, font, fx } = fieldsOf(studio.spec);
  // The seed picks the pattern of wear. The button at the end draws a new whole number up to
  // 1,000,000, which gives the same design another impression; with the texture at 0 the seed
  // makes no visible difference.
  const { rotate, distress, opacity, seed } = fieldsOf(fx);
  return (
    <Stack>
      <ColourField label={lang('Ink colour', 'Rangi ya wino')} field={ink} swatches={INKS} />
      <SelectField
        label={lang('Typeface', 'Aina ya herufi')}
        field={font}
        options={[
          { value: 'sans', label: lang('Plain', 'Kawaida') },
          { value: 'condensed', label: lang('Narrow', 'Nyembamba') },
          { value: 'serif', label: lang('Formal', 'Rasmi') },
          { value: 'mono', label: lang('Typewriter', 'Taipureta') },
        ]}
      />
      <Slider
        label={lang('Tilt', 'Mwinamo')}
        field={rotate}
        range={[-25, 25, 0.5]}
        format={(degrees) => `${degrees}°`}
      />
      <Slider
        label={lang('Ink strength', 'Ukolezi wa wino')}
        field={opacity}
        range={[0.3, 1, 0.01]}
        format={asPercent}
      />
      <Slider label={lang('Texture', 'Mchakao')} field={distress} range={[0, 1, 0.01]} format={asPercent} />
      <Row>
        <Button size="small" icon={Shuffle} onClick={() => (seed.value = Math.ceil(Math.random() * 1e6))}>
          {lang('Stamp it again', 'Gonga upya')}
        </Button>
      </Row>
    </Stack>
  );
}
