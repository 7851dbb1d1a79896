/*
 * Gives the branding form its three picture inputs, each a thin wrapper around PictureField. The
 * caller supplies the string binding and the label, and the wrapper adds the purpose, the refusal
 * text for a large file and the toast shown once a picture is read. The toasts ask for a save
 * because the picture still has to go in with the rest of the form.
 */
import { lang } from '#core/language.ts';
import { PictureField } from '#features/workspace-images/picture-field.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import type { Binding } from '#ui/form/field.ts';

type ImageFieldProps = Binding<string> & { label: string };

/**
 * No size limit is passed here, just its wording, so a changed limit must be matched in both
 * languages.
 */
export function LogoField(props: ImageFieldProps) {
  return (
    <PictureField
      purpose="logo"
      {...props}
      tooLarge={lang('Logo must be under 2MB.', 'Nembo iwe chini ya MB 2.')}
      onRead={() =>
        toast(
          lang(
            'Logo uploaded — click "Save branding" to apply.',
            'Nembo imepakiwa — bofya "Hifadhi chapa" ili itumike.',
          ),
        )
      }
    />
  );
}

export function FaviconField(props: ImageFieldProps) {
  return (
    <PictureField
      purpose="favicon"
      {...props}
      tooLarge={lang('Favicon must be under 1MB.', 'Ikoni iwe chini ya MB 1.')}
      onRead={() =>
        toast(lang('Favicon uploaded — click save to apply.', 'Ikoni imepakiwa — bofya hifadhi ili itumike.'))
      }
    />
  );
}

export function ShareImageField(props: ImageFieldProps) {
  return (
    <PictureField
      purpose="og-image"
      {...props}
      tooLarge={lang('OG image must be under 5MB.', 'Picha ya OG iwe chini ya MB 5.')}
      onRead={() =>
        toast(lang('OG image uploaded — click save to apply.', 'Picha ya OG imepakiwa — bofya hifadhi ili itumike.'))
      }
    />
  );
}
