import { costKindLabel } from '#features/financial-data/cost-kinds.ts';

const offered = (texts: string) => () => texts.split(', ').map((value) => ({ value, label: costKindLabel(value) }));

export const practiceKinds = offered(
  'herbicide, pesticide, fertilizer, plant, labour, scouting, harvest, irrigation, pruning, spraying, land prep, ' +
    'transport, other',
);
export const activityKinds = offered(
  'Labour, Land prep, Planting, Fertilizer, Herbicide, Pesticide, Irrigation, Scouting, Pruning, Harvest, Transport, Other',
);
export const expenseCategories = offered('inputs, fuel, transport, equipment, repairs, land rent, storage, other');
