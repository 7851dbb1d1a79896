/*
 * Names the walkaround zones in English and Swahili; the keys are what damage maps store, so
 * renaming one cuts saved rows from their labels.
 */
import { vocabulary } from '#ui/vocabulary.ts';

export const WALKAROUND_ZONES = vocabulary({
  front: ['Front bumper and bonnet', 'Bampa la mbele na boneti'],
  windscreen: ['Windscreen', 'Kioo cha mbele'],
  right_side: ['Right side', 'Upande wa kulia'],
  rear: ['Rear bumper and boot', 'Bampa la nyuma na buti'],
  left_side: ['Left side', 'Upande wa kushoto'],
  roof: ['Roof', 'Paa'],
  wheels: ['Wheels and tyres', 'Magurudumu na matairi'],
  interior: ['Interior', 'Ndani'],
});
