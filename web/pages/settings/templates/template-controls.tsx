/*
 * Draws the two cards of form fields that set how a document type looks and what it shows. Neither
 * card keeps state: each field shows a value from the open type's entry and passes its new value
 * to the editor's change function, which lays it over that entry. The next render then brings the
 * new value back. Labels are translated while rendering, which is why the label lists are built
 * inside functions and not once at load.
 */
import { lang } from '#core/language.ts';
import { type DisplayOptions, LOGO_POSITIONS, PAPER_SIZES } from '#documents/templates/template-settings.ts';
import { Card } from '#ui/display/card.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { FieldSet, FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { SWATCHES } from '../branding/swatches.ts';
import { TPL_DOC_TYPES } from './document-types.ts';
import type { TemplateEditor } from './use-template-editor.ts';

export function LookControls({ entry, change }: TemplateEditor) {
  // Keyed by the values in LOGO_POSITIONS, which also sets the order of the buttons. A position
  // added there needs a label here.
  const positions = {
    left: lang('Left', 'Kushoto'),
    center: lang('Center', 'Katikati'),
    right: lang('Right', 'Kulia'),
  };
  // Each handler sends just the property it edits, so a change of font leaves the colour and paper
  // size as they were.
  return (
    <Card title={lang('Look', 'Mwonekano')}>
      <FormGrid>
        <ColourField
          required
          id="tpl-custom-color"
          label={lang('Accent colour', 'Rangi kuu')}
          swatches={SWATCHES}
          value={entry.color}
          onChange={(color) => change({ color })}
          wide
        />
        <SelectField
          label={lang('Font', 'Aina ya herufi')}
          value={entry.font}
          onChange={(font) => change({ font })}
          options={[
            { value: 'default', label: lang('Default', 'Ya kawaida') },
            { value: 'serif', label: 'Serif' },
            { value: 'sans', label: 'Sans-serif' },
            { value: 'mono', label: lang('Typewriter', 'Taipureta') },
          ]}
        />
        <SelectField
          label={lang('Paper size', 'Ukubwa wa karatasi')}
          options={PAPER_SIZES}
          value={entry.paperSize}
          onChange={(paperSize) => change({ paperSize })}
        />
        <RadioField
          wide
          label={lang('Logo position', 'Mahali pa nembo')}
          options={LOGO_POSITIONS.map((value) => ({ value, label: positions[value] }))}
          value={entry.logoPos}
          onChange={(logoPos) => change({ logoPos })}
        />
      </FormGrid>
    </Card>
  );
}

/**
 * The order here is the order of the switches. Typing the first item as a key of DisplayOptions
 * makes the compiler reject a misspelt option.
 */
function displayLabels(): [keyof DisplayOptions, string][] {
  return [
    ['showLogo', lang('Logo', 'Nembo')],
    ['showTin', 'TIN'],
    ['showVrn', 'VRN'],
    ['showQr', lang('QR code', 'Msimbo wa QR')],
    ['showItemDescription', lang('Item descriptions', 'Maelezo ya bidhaa')],
    ['showPaymentDetails', lang('Payment details', 'Maelezo ya malipo')],
    ['showSignature', lang('Signature', 'Sahihi')],
    ['showSeal', lang('Company seal', 'Muhuri wa kampuni')],
  ];
}

/**
 * The footer's placeholder is the same note that a save stores when the field is left empty, so
 * the user sees beforehand what will be kept.
 */
export function ContentControls({ type, entry, change }: TemplateEditor) {
  // The change function replaces displayOptions as a whole, so a switch has to send the other
  // options along with its own. Turning on showQr sends a copy of the current set with showQr
  // true; sending showQr alone would drop the rest.
  const { displayOptions } = entry;
  return (
    <Card title={lang('Content', 'Yaliyomo')}>
      <TextField
        id="tpl-header-text"
        label={lang('Header text', 'Maandishi ya juu')}
        value={entry.headerText}
        onChange={(headerText) => change({ headerText })}
      />
      <TextAreaField
        id="tpl-footer-text"
        rows={2}
        label={lang('Footer text', 'Maandishi ya chini')}
        placeholder={TPL_DOC_TYPES[type].footerNote}
        value={entry.footerText}
        onChange={(footerText) => change({ footerText })}
      />
      <FieldSet legend={lang('Show on the document', 'Onyesha kwenye hati')}>
        {displayLabels().map(([option, label]) => (
          <SwitchField
            key={option}
            label={label}
            value={displayOptions[option]}
            onChange={(isOn) => change({ displayOptions: { ...displayOptions, [option]: isOn } })}
          />
        ))}
      </FieldSet>
    </Card>
  );
}
