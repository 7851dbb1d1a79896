/*
 * Holds two sets of wording, one for a factory and one for a restaurant, under the same keys.
 * Callers go through modeWords, which picks the set by the flag it is given or, without one, by
 * the plant mode in use at the time of the call. Screens can then ask for a word such as
 * addProduct without testing the mode themselves.
 */
import { lang } from '#core/language.ts';
import { isRestaurant } from '../frame/plant-mode.ts';

/**
 * A function and not a plain object, so that lang is asked anew on each call; words kept from an
 * earlier call stay in the language of that time.
 */
const factoryWords = () => ({
  catalogue: lang('Product Catalog', 'Katalogi ya Bidhaa'),
  resale: lang('Resale Items', 'Bidhaa za Kuuza'),
  recipes: lang('Bills of materials', 'Orodha za malighafi'),
  products: lang('Products', 'Bidhaa'),
  product: lang('Product', 'Bidhaa'),
  materials: lang('Input materials', 'Malighafi'),
  receiptsReport: lang('Materials Received', 'Malighafi Zilizopokelewa'),
  addProduct: lang('Add Product', 'Ongeza Bidhaa'),
  addMaterial: lang('Add Material', 'Ongeza Malighafi'),
  noMaterials: lang('No materials received yet.', 'Bado hakuna malighafi zilizopokelewa.'),
  noProducts: lang('No products recorded yet.', 'Bado hakuna bidhaa zilizosajiliwa.'),
  tapToSell: lang('Tap a product to add.', 'Gusa bidhaa kuiongeza.'),
  nothingToSell: lang('No products available.', 'Hakuna bidhaa.'),
});

/**
 * Typed after factoryWords, so a key added there fails to compile until it has a restaurant
 * wording here too.
 */
const restaurantWords: typeof factoryWords = () => ({
  catalogue: lang('Food Menu', 'Menu ya Vyakula'),
  resale: lang('Non-cooking Items', 'Vitu Visivyopikwa'),
  recipes: lang('Recipes', 'Mapishi'),
  products: lang('Food sales', 'Mauzo ya vyakula'),
  product: lang('Food', 'Chakula'),
  materials: lang('Cooking materials', 'Viungo'),
  receiptsReport: lang('Ingredients Received', 'Viungo Vilivyopokelewa'),
  addProduct: lang('Add Food', 'Ongeza Chakula'),
  addMaterial: lang('Add Cooking Material', 'Ongeza Kiungo'),
  noMaterials: lang('No cooking materials received yet.', 'Bado hakuna viungo vilivyopokelewa.'),
  noProducts: lang('No food items recorded yet.', 'Bado hakuna vyakula vilivyosajiliwa.'),
  tapToSell: lang('Tap a food item to add.', 'Gusa chakula kukiongeza.'),
  nothingToSell: lang('No food items available.', 'Hakuna vyakula.'),
});

/** Where a factory and a restaurant call the same thing differently. */
export const modeWords = (isFactory = !isRestaurant()) => (isFactory ? factoryWords() : restaurantWords());
