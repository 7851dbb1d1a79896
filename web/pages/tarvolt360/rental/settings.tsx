/*
 * Describes three rental settings screens as data: groups of fields with a key, a label and an
 * initial value. Each screen is a function, so `lang` chooses the words when the screen is built
 * and not when the module loads.
 */
import { lang } from '#core/language.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { number, yesNo } from '../forms/fields.tsx';
import type { SettingsScreens } from '../settings/settings-spec.ts';
import { copyDeskLink } from './bookings/desk-link.ts';

export const screens: SettingsScreens = {
  // Online requests start switched on. The button to copy the desk link goes in `extra`, because
  // it is an action and holds no setting.
  g0: () => ({
    groups: [
      {
        name: lang('Online bookings', 'Maombi ya mtandaoni'),
        fields: [
          yesNo(
            'publicDeskEnabled',
            lang('Take booking requests through the rental desk link', 'Pokea maombi kupitia kiungo cha kukodi'),
            {
              initial: true,
              wide: true,
              hint: lang(
                'Visitors see the free vehicles that have a daily rate.',
                'Wageni huona magari yaliyopo yenye bei ya siku.',
              ),
            },
          ),
        ],
      },
    ],
    extra: <ActionButtons actions={[copyDeskLink()]} />,
  }),
  // The factors are plain multipliers, so 1.3 means 30% more and 0.9 means 10% less. The surge
  // threshold is a percentage instead, entered as 80 and capped at 100. Going by the hints, the
  // factor for other months is left with January to March, June, October and November.
  g1: () => ({
    groups: [
      {
        name: lang('Dynamic pricing', 'Bei inayobadilika'),
        fields: [
          number('peakSeasonMultiplier', lang('Peak season factor', 'Kizidishi cha bei, msimu wa wateja wengi'), {
            initial: 1.3,
            hint: lang('July to September, and December.', 'Julai hadi Septemba, na Desemba.'),
          }),
          number('lowSeasonMultiplier', lang('Low season factor', 'Kizidishi cha bei, msimu wa wateja wachache'), {
            initial: 0.9,
            hint: lang('April and May.', 'Aprili na Mei.'),
          }),
          number('highSeasonMultiplier', lang('Factor in other months', 'Kizidishi cha miezi mingine'), {
            initial: 1.1,
          }),
          number('utilizationSurgeThreshold', lang('Surge from a utilization of', 'Ongezeko kuanzia matumizi ya'), {
            initial: 80,
            max: 100,
            suffix: '%',
          }),
          number('utilizationSurgeMultiplier', lang('Surge factor', 'Kizidishi cha ongezeko'), { initial: 1.2 }),
          yesNo('dynamicPricingEnabled', lang('Show dynamic prices', 'Onyesha bei zinazobadilika'), {
            initial: true,
            wide: true,
          }),
        ],
      },
    ],
  }),
  // `whole` asks for an integer, since photos are counted; the starting value is one photo.
  g2: () => ({
    groups: [
      {
        name: lang('Damage', 'Uharibifu'),
        fields: [
          number('damageAssessmentMinPhotos', lang('Least photos in a walkaround', 'Picha chache zaidi kwa ukaguzi'), {
            initial: 1,
            whole: true,
          }),
        ],
      },
    ],
  }),
};
