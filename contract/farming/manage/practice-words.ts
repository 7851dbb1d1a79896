/** The Swahili of the texts in the plant library, which farms store in English. */
export const PRACTICE_WORDS: Partial<Record<string, string>> = {
  'Apply basal fertilizer': 'Weka mbolea ya kupandia',
  'Bean seed': 'Mbegu za maharage',
  'Cassava cuttings': 'Vipando vya muhogo',
  'Check for mosaic disease': 'Kagua ugonjwa wa batobato',
  'Clear weeds': 'Ondoa magugu',
  'Cut and thresh': 'Vuna na pura',
  'Cut, dry and thresh': 'Kata, anika na pura',
  Diesel: 'Dizeli',
  'Cut, stook and shake': 'Kata, simika na kung’uta',
  Feed: 'Weka mbolea',
  'First weeding': 'Palizi ya kwanza',
  Fungicide: 'Kiuakuvu',
  'Harvest and shell': 'Vuna na pukuchua',
  'Hybrid maize seed': 'Mbegu chotara za mahindi',
  Insecticide: 'Kiuadudu',
  'Lift and cure': 'Ng’oa na anika',
  'Lift the roots': 'Chimba mihogo',
  'Make beds': 'Tengeneza matuta ya bustani',
  'Make ridges': 'Tengeneza matuta',
  Manure: 'Samadi',
  'Onion seed': 'Mbegu za vitunguu',
  'Pick and grade': 'Chuma na panga kwa madaraja',
  'Plant cuttings': 'Panda vipando',
  Plough: 'Lima',
  'Plough and harrow': 'Lima na sawazisha',
  'Puddle and level': 'Vuruga na sawazisha jaruba',
  'Pull and thresh': 'Ng’oa na pura',
  'Rice seed': 'Mbegu za mpunga',
  'Scare birds': 'Fukuza ndege',
  Seed: 'Mbegu',
  'Second weeding': 'Palizi ya pili',
  'Selective herbicide': 'Kiuagugu teule',
  'Sesame seed': 'Mbegu za ufuta',
  Sow: 'Panda mbegu',
  'Sow the nursery': 'Panda kitaluni',
  'Spray for bean fly': 'Puliza dawa ya nzi wa maharage',
  'Spray for blight': 'Puliza dawa ya ukungu',
  'Spray for fall armyworm': 'Puliza dawa ya viwavijeshi',
  'Spray for flea beetle': 'Puliza dawa ya mbawakavu wa majani',
  'Spray for thrips': 'Puliza dawa ya vithiripi',
  'Spray weeds': 'Puliza kiuagugu',
  'Stake and prune': 'Simika miti na punguza matawi',
  'Sunflower seed': 'Mbegu za alizeti',
  'Thin and weed': 'Punguza miche na palilia',
  'Tomato seed': 'Mbegu za nyanya',
  'Top-dress': 'Weka mbolea ya kukuzia',
  Transplant: 'Pandikiza miche',
  Weeding: 'Palizi',
};

/**
 * Case and outer spaces don't count, but spaces inside the text do. A missing text reads as an
 * empty one.
 */
const plain = (text = '') => text.trim().toLowerCase();

/** Whether goods of this name are what an activity calls its input: a farm stores "Manure" for "Samadi". */
export function isInputCalled(name: string, input: string): boolean {
  // The search goes through the keys because a direct lookup would miss "manure" for "Manure". It
  // leads from English to Swahili only. An input without an entry, such as "DAP", leaves this
  // undefined and then answers to its own name alone.
  const stored = Object.keys(PRACTICE_WORDS).find((text) => plain(text) === plain(input));
  // For the input "Manure" both "manure" and "Samadi" fit, and "Mbegu" does not. Empty or missing
  // candidates are skipped before the comparison, so a step that has no input matches no goods,
  // not even goods with an empty name.
  return [input, stored && PRACTICE_WORDS[stored]].some((called) => called && plain(called) === plain(name));
}
