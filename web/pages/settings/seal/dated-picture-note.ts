import { lang } from '#core/language.ts';

/** Beside every uploaded seal: nobody can take a day out of a picture but its owner. */
export const datedPictureNote = () =>
  lang(
    'If the picture shows a date, upload one without it: papers of another day are refused with it.',
    'Kama picha ina tarehe, pakia isiyo nayo: hati za siku nyingine hukataliwa zikiwa nayo.',
  );
