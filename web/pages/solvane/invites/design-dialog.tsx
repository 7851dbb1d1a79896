import {
  CARD_CATEGORIES,
  CARD_SIZES,
  catalogueItem,
  type DesignInput,
  isAboutHonouree,
  themesFor,
} from '#contract/solvane/card-catalogue.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { eventData, signed, type Workspace } from '../event-data.ts';
import { EVENT_WORDS } from '../words.ts';
import { catalogLabel, catalogOptions } from './card-data.ts';
import { couplePhotoLabel, PhotoFields, photoProblem } from './card-photo.tsx';

const USUAL_TEMPLATE = 'solvane_invitation';

const BLANK_TEXTS = {
  name: '',
  category: 'harusi',
  size: 'story',
  theme: '',
  hostFamily: '',
  honoreeName: '',
  contactPhones: '',
  dressCode: '',
  template: '',
  headline: '',
  body: '',
  purpose: '',
  deadline: '',
  photo: '',
  photoStyle: 'background',
};

type DesignValues = typeof BLANK_TEXTS & Record<'single' | 'double', number | null>;

/** A theme that the category does not offer gives way to its first. */
function themeOf({ category, theme }: DesignValues): string | undefined {
  const offered = themesFor(category);
  return (offered.find(({ id }) => id === theme) ?? offered[0])?.id;
}

/** What is left empty is not sent, so that the server's own wording is used. */
function designOf(values: DesignValues): DesignInput {
  const typed = (field: keyof typeof BLANK_TEXTS) => values[field].trim() || undefined;
  const { category, size, photo, photoStyle, single, double } = values;
  return {
    name: values.name.trim(),
    source: 'generated',
    category,
    size,
    theme: themeOf(values),
    hostFamily: typed('hostFamily'),
    honoreeName: typed('honoreeName'),
    contactPhones: typed('contactPhones'),
    dressCode: typed('dressCode'),
    whatsappTemplateName: typed('template') ?? USUAL_TEMPLATE,
    whatsappTemplateLang: 'sw',
    headlineSw: typed('headline'),
    headlineEn: typed('headline'),
    bodySw: typed('body'),
    bodyEn: typed('body'),
    purposeSw: typed('purpose'),
    purposeEn: typed('purpose'),
    ...(category === 'mchango' && {
      pledgeSingleTzs: single ?? undefined,
      pledgeDoubleTzs: double ?? undefined,
      pledgeDeadline: typed('deadline'),
    }),
    ...(photo && {
      photoBase64: photo,
      photoMimeType: photo.startsWith('data:image/png') ? 'image/png' : 'image/jpeg',
      photoStyle,
    }),
  };
}

function ThemeGallery({ form: { values, set }, couple }: { form: FormState<DesignValues>; couple: string }) {
  const { scriptEn, scriptSw } = catalogueItem(CARD_CATEGORIES, values.category);
  const names = (isAboutHonouree(values.category) && values.honoreeName.trim()) || couple;
  return (
    <div class="theme-gallery is-wide" role="group" aria-label={lang('Theme', 'Mandhari')}>
      {themesFor(values.category).map((theme) => (
        <button
          key={theme.id}
          type="button"
          aria-pressed={theme.id === themeOf(values)}
          style={{ background: theme.pageBg, color: theme.ink, '--theme-accent': theme.accent }}
          onClick={() => set({ theme: theme.id })}
        >
          <span aria-hidden="true">✓</span>
          <em>{lang(scriptEn, scriptSw)}</em>
          <strong>{names}</strong>
          <small>{catalogLabel(theme)}</small>
        </button>
      ))}
    </div>
  );
}

export function showCardDesign({ params, event }: Workspace): void {
  const initial: DesignValues = { ...BLANK_TEXTS, single: null, double: null };
  void openFormDialog({
    title: lang('Design an invitation', 'Buni mwaliko'),
    size: 'large',
    initial,
    validate: ({ photo }) => photoProblem(photo),
    submit: (values) =>
      eventData.call('POST /solvane/events/:eventId/invite-designs', { params, body: signed(designOf(values)) }),
    success: EVENT_WORDS.saved(),
    body(form) {
      const { fields, values } = form;
      const hasHonouree = isAboutHonouree(values.category);
      return (
        <>
          <TextField field={fields.name} label={WORDS.name()} required />
          <SelectField
            field={fields.category}
            label={lang('Category', 'Aina')}
            options={catalogOptions(CARD_CATEGORIES)}
          />
          <ThemeGallery form={form} couple={event.coupleNames || event.title || 'Juma & Neema'} />
          <SelectField field={fields.size} label={lang('Size', 'Ukubwa')} options={catalogOptions(CARD_SIZES)} />
          <TextField field={fields.hostFamily} label={lang('Host family', 'Familia inayoalika')} />
          {hasHonouree && <TextField field={fields.honoreeName} label={lang('Honouree', 'Mhusika')} />}
          {hasHonouree && <TextField field={fields.dressCode} label={lang('Dress code', 'Mavazi')} />}
          <TextField field={fields.headline} label={lang('Headline', 'Kichwa cha mwaliko')} maxLength={80} wide />
          <TextAreaField field={fields.body} label={lang('Wording', 'Maneno')} rows={3} maxLength={300} wide />
          {values.category === 'kikao' && (
            <TextField field={fields.purpose} label={lang('Purpose', 'Dhumuni')} maxLength={160} wide />
          )}
          {values.category === 'mchango' && (
            <>
              <MoneyField field={fields.single} label="Single" nullable />
              <MoneyField field={fields.double} label="Double" nullable />
              <DateField field={fields.deadline} label={lang('Deadline', 'Mwisho wa kuchangia')} />
            </>
          )}
          <TextField field={fields.contactPhones} label={lang('Contact phones', 'Simu za mawasiliano')} />
          <TextField
            field={fields.template}
            label={lang('WhatsApp template', 'Kiolezo cha WhatsApp')}
            placeholder={USUAL_TEMPLATE}
          />
          <PhotoFields
            label={hasHonouree ? lang('Photo of the honouree', 'Picha ya mhusika') : couplePhotoLabel()}
            photo={fields.photo}
            style={fields.photoStyle}
          />
        </>
      );
    },
  });
}
