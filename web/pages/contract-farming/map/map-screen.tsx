/*
 * Shows the farm map section: one farm's map with its panels, a farm picker, KML upload and KML
 * export. View picks the farm, FarmScreen gets its zones, and MapWithPanels draws them once they
 * have loaded. The choice of farm lives in map-state, so the picker only calls chooseFarm and the
 * screen follows. MapWithPanels is keyed by farm id and starts afresh when the farm changes.
 */
import { Download, Upload } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { type Farm, live } from '#contract/farming/manage/farm-records.ts';
import { buildKml, KML_TYPE, kmlFileName } from '#contract/farming/map/kml-export.ts';
import { landUseTotals } from '#contract/farming/map/land-zone.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { addressQuery } from '#shell/links/page-address.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { useMapSoon } from '#widgets/map/map-view.tsx';
import { openFarmForm } from '../manage/open.ts';
import { FARM_WORDS } from '../manage/terms.ts';
import { kept } from '../oversight/rights.ts';
import { farmBlob, farmStore } from '../store/farm-store.ts';
import { FarmMap, type MappedFarm } from './farm-map.tsx';
import { FarmReport, LandUseSummary, LayerList } from './map-panels.tsx';
import { chooseFarm, shownFarm, zoneRequests, zonesOf } from './map-state.ts';
import { MAP_WORDS } from './map-words.ts';
import { importMapFile, openZone } from './open.ts';

function exportKml({ farm, zones }: MappedFarm) {
  // Takes the zones as loaded, so layers hidden on the map are exported too.
  return saveFile(new Blob([buildKml(farm, zones)], { type: KML_TYPE }), kmlFileName(farm.name));
}

function MapWithPanels({ farm, zones }: MappedFarm) {
  // The address may name a zone that was deleted or belongs to another farm. Only an id found
  // among the loaded zones is used; otherwise nothing is focused or opened.
  const focusId = zones.find(({ zoneId }) => zoneId === addressQuery.value.get('zone'))?.zoneId;
  // Opens the drawer for the zone in the address. zoneRequests is a dependency because openFarmMap
  // raises it on each request for a zone: asking twice for the same zone leaves focusId unchanged,
  // and without the count the effect would not run again.
  useEffect(() => {
    if (focusId) void openZone(farm.id, focusId);
  }, [focusId, zoneRequests.value]);

  // The land-use and layer cards appear only when they have something to list; the farm's own card
  // stays even on an empty map.
  return (
    <Grid columns="main-side" align="start">
      <Stack>
        <FarmMap farm={farm} zones={zones} height={560} focusId={focusId} />
        {landUseTotals(zones).length > 0 && (
          <Card title={MAP_WORDS.landUse()}>
            <LandUseSummary zones={zones} />
          </Card>
        )}
      </Stack>
      <Stack>
        {zones.length > 0 && (
          <Card title={MAP_WORDS.layers()}>
            <LayerList farm={farm} zones={zones} />
          </Card>
        )}
        <Card title={farm.name}>
          <Stack gap="small">
            <FarmReport farm={farm} zones={zones} />
            <Text tone="neutral" size="small">
              {lang(
                'Click any area, line or point for its 360°.',
                'Bofya eneo, mstari au nukta yoyote kuona 360° yake.',
              )}
            </Text>
          </Stack>
        </Card>
      </Stack>
    </Grid>
  );
}

function FarmScreen({ farm, chooseFile }: { farm: Farm; chooseFile: () => void }) {
  // zonesOf keeps one resource per farm, so calling it on each render does not create a new one.
  const source = zonesOf(farm.id);
  // Undefined until the zones have loaded, which also keeps "Export KML" out of the actions until
  // then.
  const zones = source.data;
  const farms = live(farmBlob().farms).map(({ id, name }) => ({ value: id, label: name }));
  return (
    <Screen
      title={MAP_WORDS.farmMap()}
      controls={
        <FilterSelect<string> label={FARM_WORDS.farm()} options={farms} value={farm.id} onChange={chooseFarm} />
      }
      mainAction={kept({ label: MAP_WORDS.upload(), icon: Upload, run: chooseFile })}
      moreActions={[
        zones && { label: lang('Export KML', 'Hamisha KML'), icon: Download, run: () => exportKml({ farm, zones }) },
      ]}
    >
      <Loaded resource={source} failed={lang('Could not load the map.', 'Imeshindwa kupakia ramani.')}>
        {(loaded) => <MapWithPanels key={farm.id} farm={farm} zones={loaded} />}
      </Loaded>
    </Screen>
  );
}

export function View() {
  // A hook, so it stays above the branch and runs on every render, with or without a farm.
  useMapSoon();
  // shownFarm is asked only once the store has data. It prefers the farm last chosen, then one
  // with a boundary, then the first.
  const farm = farmStore.data && shownFarm();
  if (farm) {
    // The picker wraps the whole screen so that its chooseFile can be passed down as the main
    // action. Only the first chosen file is imported, and an empty choice does nothing.
    return (
      <ChooseFiles onFiles={([file]) => file && importMapFile(farm.id, file)}>
        {(chooseFile) => <FarmScreen farm={farm} chooseFile={chooseFile} />}
      </ChooseFiles>
    );
  }
  // Reached in two cases: the farms have not arrived yet, or there is no live farm. Loaded takes
  // the store itself, so the invitation to add a farm is tied to the store and not just to a
  // missing farm.
  return (
    <Screen
      title={MAP_WORDS.farmMap()}
      mainAction={kept({ label: lang('Add Farm', 'Ongeza Shamba'), run: () => openFarmForm() })}
    >
      <Loaded resource={farmStore}>
        {() => (
          <EmptyState>
            {lang(
              'Add a farm, then walk its edge or upload its survey.',
              'Ongeza shamba, kisha tembea mpaka wake au pakia upimaji wake.',
            )}
          </EmptyState>
        )}
      </Loaded>
    </Screen>
  );
}
