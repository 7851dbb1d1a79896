/*
 * Gives the built-in roles Swahili names and descriptions, looked up by role key. Other roles show
 * their stored text in both languages.
 */
import { type HotelRole, readRolesStore } from '#contract/hotel/roles.ts';
import { lang } from '#core/language.ts';

/**
 * Each pair holds the name first and the description second; the functions below rely on that
 * order.
 */
const SWAHILI = new Map([
  ['manager', ['Meneja wa hoteli', 'Husimamia hoteli yote na majukumu yake.']],
  ['front_desk', ['Mapokezi', 'Huweka nafasi, huingiza na kuaga wageni, na hupokea malipo.']],
  ['housekeeping', ['Usafi', 'Husafisha na kukagua vyumba.']],
  ['maintenance', ['Matengenezo', 'Hutengeneza vyumba.']],
  ['restaurant', ['Mgahawa na baa', 'Hutunza menyu na kuweka oda kwenye bili za wageni.']],
  ['auditor', ['Mkaguzi', 'Husoma hesabu na takwimu, bila kubadili chochote.']],
]);

const builtIn = readRolesStore(undefined).roles;

/**
 * The `builtin` flag is tested so that a company's own role keeps its own name even under a listed
 * key.
 */
export const roleName = ({ key, name, builtin }: HotelRole) => lang(name, (builtin && SWAHILI.get(key)?.[0]) || name);

/** The company may have written another description of a built-in role. */
export const roleDescription = ({ key, desc }: HotelRole) =>
  lang(desc, (desc === builtIn[key]?.desc && SWAHILI.get(key)?.[1]) || desc);
