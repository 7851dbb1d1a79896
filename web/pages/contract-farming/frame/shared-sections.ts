import { Leaf, MapPin } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Section } from '#shell/page-declaration.ts';

/** Both modes have these. Whoever works only their own farms visits them too. */
export const VISITS: Section = {
  id: 'visits',
  label: () => lang('Visits', 'Ziara'),
  icon: MapPin,
  createAction: 'visit',
  view: () => import('../scheme/records/visit-list.tsx'),
};

export const FORMULAS: Section = {
  id: 'formulas',
  label: () => lang('Plant Formulas', 'Fomula za Mazao'),
  icon: Leaf,
  createAction: 'fm-add-plant',
  view: () => import('../manage/plants/formulas-screen.tsx'),
};
