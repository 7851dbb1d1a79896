/*
 * Keeps the company's own coffee grades and product forms in tenant storage and offers them to
 * forms. Stored grades replace the built-in ones of their crop, while product forms have no
 * built-in list and only grow.
 */
import { isSameName, nameKey } from '#contract/name-key.ts';
import { tenantJson } from '#core/storage/tenant-storage.ts';

const BUILT_IN_GRADES = {
  arabica: ['AA', 'A', 'AB', 'B', 'PB', 'C', 'E', 'F', 'AF', 'TT', 'UG', 'TEX'],
  robusta: ['Extra', 'Superior', 'Screen 18', 'Screen 15', 'FAQ', 'Triage'],
};

type Crop = keyof typeof BUILT_IN_GRADES;

export const GRADED_CROPS: Crop[] = ['arabica', 'robusta'];

const storedGrades = {
  arabica: tenantJson<string[]>('vexla-coffee-grades-arabica:'),
  robusta: tenantJson<string[]>('vexla-coffee-grades-robusta:'),
};

const storedForms = tenantJson<string[]>('vexla-coffee-product-forms:');

/**
 * Anything stored that is not a list, null included, counts as empty.
 */
const asList = (stored: string[] | null) => (Array.isArray(stored) ? stored : []);

export function gradesOf(crop: Crop): string[] {
  const own = asList(storedGrades[crop].read());
  // An empty stored list falls back too, so saving no grades brings the built-in ones back.
  return own.length > 0 ? own : BUILT_IN_GRADES[crop];
}

export const saveGrades = (crop: Crop, grades: string[]) => storedGrades[crop].write(grades);

/** Those of both crops until the crop is known. */
export function gradeSuggestions(crop = ''): string[] {
  // Any named crop other than robusta gets the arabica grades.
  if (crop) return gradesOf(nameKey(crop) === 'robusta' ? 'robusta' : 'arabica');
  const all = GRADED_CROPS.flatMap(gradesOf);
  // Keeps a grade only at its first position, so a name that both crops share is suggested once,
  // in its arabica place.
  return all.filter((grade, index) => all.findIndex((other) => isSameName(other, grade)) === index);
}

export const customProductForms = () => asList(storedForms.read());

export function rememberProductForm(name: string): void {
  if (name && !customProductForms().includes(name)) storedForms.write([...customProductForms(), name]);
}
