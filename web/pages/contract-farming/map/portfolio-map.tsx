/*
 * Draws the dashboard card with one farm's map and a button that leads to the farm map. The farm
 * is picked first, its zones are loaded by its id, and the same loaded list feeds the map, the
 * report and the layer list, so the three agree with each other. The report starts unfolded and
 * the layers start folded.
 */
import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import type { Farm } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { FarmMap } from './farm-map.tsx';
import { FarmReport, LayerList } from './map-panels.tsx';
import { hasBoundary, shownFarm, zonesOf } from './map-state.ts';
import { MAP_WORDS } from './map-words.ts';
import { openFarmMap } from './open.ts';

function Fold({
  title,
  startsOpen = false,
  children,
}: {
  title: string;
  startsOpen?: boolean;
  children: ComponentChildren;
}) {
  // `startsOpen` counts just at the first render; a later change of that prop neither opens nor
  // closes the section. While it is closed the children are not rendered, so state held inside
  // them is lost on hiding.
  const [isOpen, setOpen] = useState(startsOpen);
  return (
    <>
      <Row justify="between">
        <Text strong>{title}</Text>
        <Button size="small" variant="link" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          {isOpen ? lang('Hide', 'Ficha') : lang('Show', 'Onyesha')}
        </Button>
      </Row>
      {isOpen && children}
    </>
  );
}

/** The farm last worked on, if it is mapped; else the given one. */
export function PortfolioMap({ mapped }: { mapped: Farm }) {
  const last = shownFarm();
  // The last farm can be absent or lack a boundary. In both cases `mapped` stands in, so the
  // caller has to pass a farm that has one.
  const farm = last && hasBoundary(last) ? last : mapped;
  const open = (
    <Button size="small" onClick={() => openFarmMap(farm.id)}>
      {WORDS.open()}
    </Button>
  );
  return (
    <Card title={MAP_WORDS.farmMap()} description={farm.name} actions={open}>
      <Loaded resource={zonesOf(farm.id)}>
        {(zones) => (
          <div class="cfm-dash">
            <FarmMap farm={farm} zones={zones} height={420} />
            <div class="cfm-float">
              <Fold title={MAP_WORDS.summary()} startsOpen>
                <FarmReport farm={farm} zones={zones} />
              </Fold>
              {zones.length > 0 && (
                <Fold title={MAP_WORDS.layers()}>
                  <LayerList farm={farm} zones={zones} />
                </Fold>
              )}
            </div>
          </div>
        )}
      </Loaded>
    </Card>
  );
}
