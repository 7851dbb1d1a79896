/*
 * Offers a switch for each module that can be turned off, in one card per group. The catalogue is
 * filtered once, when the module loads, and grouped inside the function given to WithSettings, so
 * rows are built only when that calls it.
 */
import { lang } from '#core/language.ts';
import { type App, appCatalogue, type AppGroup, appLabel, groupLabel } from '#shell/apps/app-catalogue.ts';
import { moduleLook } from '#shell/apps/module-icons.ts';
import { Card } from '#ui/display/card.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SettingSwitch } from '../frame/setting-switch.tsx';
import { WithSettings } from '../frame/settings-form.tsx';
import { moduleSwitchKey } from '../frame/visibility.ts';

/** The dashboard is always there, and an app that opens with another follows that one's switch. */
const SWITCHABLE = appCatalogue.filter((app) => app.appKey !== 'dashboard' && !app.opensWith && !app.ownerOnly);

/**
 * The setting is tied to the app through moduleSwitchKey, so changing an appKey would also change
 * which setting its switch uses.
 */
function ModuleGroup({ group, apps }: { group: AppGroup; apps: App[] }) {
  return (
    <Card title={groupLabel(group)}>
      <ItemList>
        {apps.map((app) => (
          <Item
            key={app.appKey}
            title={appLabel(app)}
            leading={<IconBox icon={moduleLook(app.appKey).icon} />}
            trailing={<SettingSwitch onByDefault settingKey={moduleSwitchKey(app.appKey)} name={appLabel(app)} />}
          />
        ))}
      </ItemList>
    </Card>
  );
}

/**
 * Map.groupBy keeps the catalogue's order for groups and for the apps in them. A group with no
 * switchable app gets no entry, and so no empty card.
 */
export function View() {
  return (
    <Screen
      narrow
      title={lang('Modules', 'Moduli')}
      description={lang(
        'Switch off a module that you do not use to hide its settings. Its records are kept.',
        'Zima moduli usiyoitumia ili kuficha mipangilio yake. Rekodi zake zinabaki.',
      )}
    >
      <WithSettings>
        {() =>
          Array.from(
            Map.groupBy(SWITCHABLE, (app) => app.group),
            ([group, apps]) => <ModuleGroup key={group} group={group} apps={apps} />,
          )
        }
      </WithSettings>
    </Screen>
  );
}
