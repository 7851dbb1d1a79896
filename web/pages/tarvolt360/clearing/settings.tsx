/*
 * Describes the two settings screens of the clearing mode, one for VAT and one for demurrage. The
 * keys g0 and g1 match the settings ids in mode.ts.
 */
import { lang } from '#core/language.ts';
import { money, number, yesNo } from '../forms/fields.tsx';
import type { SettingsScreens } from '../settings/settings-spec.ts';

/**
 * Each screen is a function, so its labels are put into words when it is called and not when the
 * module loads.
 */
export const screens: SettingsScreens = {
  // The rate is a percentage from the form's point of view: 18 stands for 18%, and 100 is the
  // highest allowed.
  g0: () => ({
    groups: [
      {
        name: lang('Duty & VAT', 'Ushuru na VAT'),
        fields: [
          number('vatRatePercent', lang('VAT rate', 'Kiwango cha VAT'), { initial: 18, max: 100, suffix: '%' }),
          yesNo(
            'vatCalculationEnabled',
            lang('Add VAT in the duty calculator', 'Jumlisha VAT kwenye kikokotoo cha ushuru'),
            { initial: true, wide: true },
          ),
        ],
      },
    ],
  }),
  // Free days and days of warning are whole numbers. The three kinds of cargo have their own free
  // days, but share one daily rate.
  g1: () => ({
    groups: [
      {
        name: lang('Demurrage', 'Tozo za kuchelewa'),
        fields: [
          number('demurrageFreeDaysDry', lang('Free days, dry cargo', 'Siku za bure, mzigo wa kawaida'), {
            initial: 14,
            whole: true,
          }),
          number('demurrageFreeDaysReefer', lang('Free days, reefer', 'Siku za bure, mzigo wa baridi'), {
            initial: 7,
            whole: true,
          }),
          number('demurrageFreeDaysTransit', lang('Free days, transit', 'Siku za bure, transiti'), {
            initial: 30,
            whole: true,
          }),
          money('demurrageDailyRate', lang('Daily rate', 'Tozo kwa siku'), { initial: 60_000 }),
          number('demurrageAlertLeadDays', lang('Days of warning', 'Siku za tahadhari'), { initial: 3, whole: true }),
        ],
      },
    ],
  }),
};
