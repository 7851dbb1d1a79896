/*
 * Holds the starting crop plans that a company begins with: for each plant a yield, a price and a
 * dated list of practices. Each practice passes through one small helper as the module loads,
 * which turns a short row into a full record, so that the table stays readable. Importers all get
 * the same array, so a change made in place would show for each of them. The English texts are
 * also the keys by which the Swahili is found in `PRACTICE_WORDS`, so a text reworded here needs
 * its key reworded there.
 */
import type { Plant, Practice } from './farm-records.ts';

/**
 * What one acre takes of one input. The places carry the meaning, and the compiler can't tell the
 * two numbers or the two texts apart when they are swapped. The maize seed, 10 kg at 7,500 a kilo,
 * comes to 75,000 an acre.
 */
type Input = [input: string, qtyPerAcre: number, unitQty: string, costPerUnit: number];

/**
 * Days count from planting in the field, which is day 0, and what comes before is negative. Rice
 * is sown in the nursery on day -21 and transplanted on day 0, so its harvest on day 135 comes 156
 * days after sowing. In the table below the rows of a plant run in order of day, and the harvest
 * falls on its `seasonDays`; keep the two equal when either changes.
 */
function step(day: number, kind: string, action: string, labourDaysPerAcre: number, uses?: Input): Practice {
  // A step without an input is work alone. It gets blanks and zeros instead of missing fields, so
  // each practice has the same shape.
  const [input, qtyPerAcre, unitQty, costPerUnit] = uses ?? ['', 0, '', 0];
  // The first weeding of maize becomes day 21 with 5 labour days an acre, no input and a quantity
  // and cost of 0.
  return { day, kind, action, input, qtyPerAcre, unitQty, costPerUnit, labourDaysPerAcre };
}

/** Starting figures for a well-kept Tanzanian field. A company edits its own copy. */
export const PLANTS_DB_DEFAULT: Plant[] = [
  {
    id: 'maize',
    name: 'Maize (Mahindi)',
    seasonDays: 120,
    yieldPerAcre: 1800,
    unit: 'kg',
    pricePerUnit: 700,
    practices: [
      step(-14, 'land prep', 'Plough and harrow', 4),
      step(0, 'plant', 'Sow', 3, ['Hybrid maize seed', 10, 'kg', 7500]),
      step(0, 'fertilizer', 'Apply basal fertilizer', 1, ['DAP', 50, 'kg', 1500]),
      step(21, 'labour', 'First weeding', 5),
      step(30, 'pesticide', 'Spray for fall armyworm', 1, ['Insecticide', 0.5, 'litre', 28_000]),
      step(42, 'fertilizer', 'Top-dress', 1, ['Urea', 50, 'kg', 1300]),
      step(120, 'harvest', 'Harvest and shell', 8),
    ],
  },
  {
    id: 'rice',
    name: 'Rice (Mpunga)',
    seasonDays: 135,
    yieldPerAcre: 2200,
    unit: 'kg',
    pricePerUnit: 1000,
    practices: [
      step(-21, 'plant', 'Sow the nursery', 1, ['Rice seed', 15, 'kg', 3500]),
      step(-7, 'land prep', 'Puddle and level', 6),
      step(0, 'plant', 'Transplant', 10),
      step(14, 'herbicide', 'Spray weeds', 1, ['Selective herbicide', 1, 'litre', 18_000]),
      step(35, 'fertilizer', 'Top-dress', 1, ['Urea', 50, 'kg', 1300]),
      step(100, 'scouting', 'Scare birds', 10),
      step(135, 'harvest', 'Cut and thresh', 12),
    ],
  },
  {
    id: 'beans',
    name: 'Beans (Maharage)',
    seasonDays: 85,
    yieldPerAcre: 500,
    unit: 'kg',
    pricePerUnit: 2600,
    practices: [
      step(-10, 'land prep', 'Plough', 4),
      step(0, 'plant', 'Sow', 4, ['Bean seed', 30, 'kg', 4500]),
      step(0, 'fertilizer', 'Apply basal fertilizer', 1, ['DAP', 25, 'kg', 1500]),
      step(18, 'labour', 'Weeding', 5),
      step(35, 'pesticide', 'Spray for bean fly', 1, ['Insecticide', 0.25, 'litre', 28_000]),
      step(85, 'harvest', 'Pull and thresh', 6),
    ],
  },
  {
    id: 'sunflower',
    name: 'Sunflower (Alizeti)',
    seasonDays: 110,
    yieldPerAcre: 750,
    unit: 'kg',
    pricePerUnit: 1100,
    practices: [
      step(-14, 'land prep', 'Plough', 4),
      step(0, 'plant', 'Sow', 2, ['Sunflower seed', 2, 'kg', 35_000]),
      step(21, 'labour', 'Thin and weed', 5),
      step(35, 'fertilizer', 'Top-dress', 1, ['CAN', 40, 'kg', 1200]),
      step(110, 'harvest', 'Cut, dry and thresh', 6),
    ],
  },
  {
    id: 'cassava',
    name: 'Cassava (Muhogo)',
    seasonDays: 300,
    yieldPerAcre: 6000,
    unit: 'kg',
    pricePerUnit: 300,
    practices: [
      step(-14, 'land prep', 'Make ridges', 8),
      step(0, 'plant', 'Plant cuttings', 5, ['Cassava cuttings', 4000, 'piece', 30]),
      step(30, 'labour', 'First weeding', 5),
      step(90, 'scouting', 'Check for mosaic disease', 1),
      step(100, 'labour', 'Second weeding', 4),
      step(300, 'harvest', 'Lift the roots', 14),
    ],
  },
  {
    id: 'tomato',
    name: 'Tomato (Nyanya)',
    seasonDays: 100,
    yieldPerAcre: 300,
    unit: 'crate',
    pricePerUnit: 25_000,
    practices: [
      step(-28, 'plant', 'Sow the nursery', 2, ['Tomato seed', 50, 'g', 6000]),
      step(-7, 'land prep', 'Make beds', 8, ['Manure', 2, 'tonne', 60_000]),
      step(0, 'plant', 'Transplant', 8),
      step(14, 'fertilizer', 'Feed', 2, ['NPK', 100, 'kg', 1600]),
      step(28, 'pruning', 'Stake and prune', 10),
      step(35, 'pesticide', 'Spray for blight', 2, ['Fungicide', 3, 'kg', 22_000]),
      step(100, 'harvest', 'Pick and grade', 20),
    ],
  },
  {
    id: 'onion',
    name: 'Onion (Vitunguu)',
    seasonDays: 120,
    yieldPerAcre: 70,
    unit: 'bag',
    pricePerUnit: 90_000,
    practices: [
      step(-42, 'plant', 'Sow the nursery', 3, ['Onion seed', 2, 'kg', 120_000]),
      step(0, 'plant', 'Transplant', 18),
      step(7, 'irrigation', 'Water the basins', 12),
      step(21, 'fertilizer', 'Feed', 2, ['NPK', 100, 'kg', 1600]),
      step(45, 'pesticide', 'Spray for thrips', 2, ['Insecticide', 1, 'litre', 28_000]),
      step(120, 'harvest', 'Lift and cure', 15),
    ],
  },
  {
    id: 'sesame',
    name: 'Sesame (Ufuta)',
    seasonDays: 105,
    yieldPerAcre: 350,
    unit: 'kg',
    pricePerUnit: 3500,
    practices: [
      step(-10, 'herbicide', 'Clear weeds', 1, ['Glyphosate', 1.5, 'litre', 14_000]),
      step(0, 'plant', 'Sow', 2, ['Sesame seed', 1.5, 'kg', 12_000]),
      step(14, 'pesticide', 'Spray for flea beetle', 1, ['Insecticide', 0.25, 'litre', 28_000]),
      step(25, 'labour', 'Thin and weed', 5),
      step(105, 'harvest', 'Cut, stook and shake', 7),
    ],
  },
];
