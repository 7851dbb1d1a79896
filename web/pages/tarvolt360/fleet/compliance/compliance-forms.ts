/*
 * Defines the entry forms for compliance documents and for incidents. Each form is a function, so
 * its captions follow the current language and its starting values are worked out when the form is
 * built, not when the module loads.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { choice, day, longText, moment, money, notes, text } from '../../forms/fields.tsx';
import { files } from '../../forms/files-field.tsx';
import type { Forms } from '../../forms/form-spec.ts';
import { driver, vehicle } from '../../forms/pickers.tsx';
import { takeDriver } from '../trips/trip-forms.tsx';

export const complianceForms: Forms = {
  // The expiry date is marked required because the register derives its time-left badge from it.
  // The vehicle is not, since a document can be held for a driver instead.
  compliance: () => ({
    title: lang('New compliance document', 'Hati mpya ya kisheria'),
    fields: [
      choice('documentType', WORDS.type(), [
        'insurance',
        'latra_permit',
        'road_licence',
        'inspection',
        'driving_licence',
        'other',
      ]),
      text('referenceNumber', lang('Document number', 'Namba ya hati')),
      vehicle(),
      driver({ hint: undefined }),
      day('issuedAt', lang('Issued', 'Ilitolewa')),
      day('expiresAt', lang('Expires', 'Inaisha'), { required: true }),
      files('documentRefs', lang('Copy of the document', 'Nakala ya hati')),
      notes(),
    ],
  }),
  // Here the vehicle is required, and picking one runs the handler from takeDriver, shared with
  // the trip forms. The time starts at the present moment, taken afresh on each call.
  incident: () => ({
    title: lang('New incident', 'Tukio jipya'),
    fields: [
      vehicle({ required: true, onPick: takeDriver() }),
      driver({ hint: undefined }),
      choice('incidentType', WORDS.type(), ['accident', 'breakdown', 'theft', 'cargo_damage', 'fine', 'other']),
      choice('severity', lang('Severity', 'Uzito'), ['minor', 'major', 'critical']),
      moment('occurredAt', WORDS.date(), { initial: new Date().toISOString() }),
      text('locationText', lang('Place', 'Mahali')),
      money('estimatedCostAmount', lang('Estimated cost', 'Makadirio ya gharama')),
      longText('description', WORDS.description()),
      files('photoRefs', lang('Photos', 'Picha')),
    ],
  }),
};
