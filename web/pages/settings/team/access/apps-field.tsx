/*
 * Draws the part of the member form that decides which apps a member may open and which one opens
 * after sign-in. AppsField asks tickedApps once and uses that list for the grid, the note above it
 * and the options of the select. Edits go back through the form's fields, and a change of ticks
 * passes through withBundlesInStep on the way. When there are no apps to offer, a message about
 * the state of companyApps takes the place of all the fields.
 */
import { isAdminRole } from '#contract/company/role-modules.ts';
import { bundleOf } from '#contract/team/module-bundles.ts';
import { lang } from '#core/language.ts';
import { type CompanyApp, companyApps } from '#features/team/role-catalogs.ts';
import { moduleLook } from '#shell/apps/module-icons.ts';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { appName } from '../app-name.ts';
import { describeRole } from '../roles/team-roles.ts';
import { type AccessChoices, type AccessValues, tickedApps, withBundlesInStep } from './access-values.ts';
import './apps-field.css';

export interface AccessProps {
  fields: Fields<AccessValues>;
  values: AccessValues;
  choices: AccessChoices;
}

function appOption({ key }: CompanyApp) {
  const bundle = bundleOf(key);
  return {
    value: key,
    label: appName(key),
    sub: bundle && `(${lang(bundle.label, bundle.swahiliLabel)})`,
    ...moduleLook(key),
  };
}

function presetNote({ role, apps }: AccessValues, choices: AccessChoices, tickedCount: number): string | undefined {
  if (isAdminRole(role)) {
    return lang(
      'Administrators get every app, every branch and every shop — the same access as the account that created the company.',
      'Wasimamizi hupata programu zote, matawi yote na maduka yote — sawa na akaunti iliyoanzisha kampuni.',
    );
  }
  const { label, preset } = describeRole(role, choices.catalogs);
  // Both lists are compared as comma-joined text, so order counts: "pos,messaging" and
  // "messaging,pos" differ. The note therefore goes away as soon as the form's list stops being
  // exactly the role's preset.
  if (!preset || String(preset) !== String(apps)) return undefined;
  // The count is of the ticks shown, not of the preset's length, so a preset can match the form's
  // list and still leave nothing ticked.
  return tickedCount > 0
    ? lang(
        `Ticked the apps a ${label} usually needs. Add or remove any below.`,
        `Zimechaguliwa programu ambazo ${label} huhitaji. Ongeza au ondoa yoyote hapa chini.`,
      )
    : lang(
        "None of this role's apps is switched on for the company. Tick what the member should open.",
        'Hakuna programu ya jukumu hili iliyowashwa kwa kampuni. Chagua atakazofungua mwanatimu.',
      );
}

/**
 * AppsField comes here both for a missing list and for an empty one, so the status has to tell
 * them apart. Only 'loaded' means that the company really has no apps; a status other than the two
 * tested ends in the warning.
 */
function MissingApps() {
  const { status } = companyApps.state.value;
  if (status === 'loading')
    return <Text tone="neutral">{lang("Loading the company's apps…", 'Inapakia programu za kampuni…')}</Text>;
  if (status === 'loaded')
    return <Notice>{lang('This company has no apps switched on.', 'Kampuni hii haijawasha programu yoyote.')}</Notice>;
  return (
    <Notice tone="warning">
      {lang(
        "Could not load the company's apps. Reload the page to try again. The member's existing access is unchanged.",
        'Imeshindwa kupakia programu za kampuni. Pakia ukurasa upya ujaribu tena. Ruhusa za sasa za mwanatimu hazijabadilika.',
      )}
    </Notice>
  );
}

export function AppsField({ fields, values, choices }: AccessProps) {
  if (!choices.apps?.length) return <MissingApps />;
  const ticked = tickedApps(values, choices);
  const keys = ticked.map(({ key }) => key);
  const note = presetNote(values, choices, keys.length);
  // The form holds the member's own list; the grid shows what that comes to.
  const shownTicks = {
    name: fields.apps.name,
    get error() {
      return fields.apps.error;
    },
    get value() {
      return keys;
    },
    // `next` is the whole list after the click and `keys` the list shown before it, so
    // withBundlesInStep can compare the two.
    set value(next: string[]) {
      fields.apps.value = withBundlesInStep(keys, next);
    },
  };

  // The select shows the empty option while primaryModule isn't among the ticked apps. The form
  // value itself isn't cleared here: with 'pos' chosen and then unticked, the select reads "No
  // default" until pos is ticked again.
  return (
    <>
      {note && <Notice>{note}</Notice>}
      <CheckboxGroupField
        class="apps-field"
        layout="cards"
        field={shownTicks}
        label={lang('Apps', 'Programu')}
        disabled={isAdminRole(values.role)}
        options={choices.apps.map(appOption)}
      />
      <SelectField
        value={keys.includes(values.primaryModule) ? values.primaryModule : ''}
        onChange={(key) => (fields.primaryModule.value = key)}
        label={lang('Opens after sign-in', 'Hufunguka baada ya kuingia')}
        options={[
          { value: '', label: lang('No default', 'Hakuna chaguo-msingi') },
          ...ticked.map(({ key }) => ({ value: key, label: appName(key) })),
        ]}
      />
    </>
  );
}
