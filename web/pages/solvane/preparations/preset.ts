/**
 * Gives the built-in categories and the activities that a new checklist is filled with, each name
 * in English and Swahili. The order matters twice: the place of a category decides where it is
 * listed, and the place of a row becomes part of its activity's id. A new row is therefore best
 * added at the end of its category, since one put in the middle would shift the ids after it.
 */
type Names = readonly [english: string, swahili: string];

/**
 * Also the category of an activity that names none.
 */
export const OTHER_CATEGORY = 'nyingine';
/**
 * Only activities of this category are booked by the timetable. They are found by words in their
 * titles, so the rows below must keep a word that the patterns in the plan rules know, such as
 * "church" or "kanis", in both languages.
 */
export const TIMETABLE_CATEGORY = 'muda';

/** The built-in categories in their order, each with the activities that a new checklist starts with. */
export const PRESET: readonly { id: string; names: Names; rows: readonly Names[] }[] = [
  {
    id: 'ibada',
    names: ['Ceremony', 'Ibada ya ndoa'],
    rows: [
      ['Book the church or mosque', 'Kuandikisha ndoa kanisani au msikitini'],
      ['Marriage notice and certificate', 'Tangazo na cheti cha ndoa'],
      ['Choose the witnesses', 'Kuchagua wasimamizi wa ndoa'],
      ['Rings', 'Pete'],
    ],
  },
  {
    id: 'ukumbi',
    names: ['Venue and decor', 'Ukumbi na mapambo'],
    rows: [
      ['Hire the hall', 'Kukodi ukumbi'],
      ['Hall decoration', 'Mapambo ya ukumbi'],
      ['Security and ushers', 'Ulinzi na wahudumu'],
      ['Standby generator', 'Jenereta la dharura'],
    ],
  },
  {
    id: 'chakula',
    names: ['Food and drinks', 'Chakula na vinywaji'],
    rows: [
      ['Caterer and menu', 'Mpishi na menyu'],
      ['Drinks', 'Vinywaji'],
      ['Cake', 'Keki'],
    ],
  },
  {
    id: 'burudani',
    names: ['Entertainment and photos', 'Burudani na picha'],
    rows: [
      ['Master of ceremonies', 'Mshereheshaji (MC)'],
      ['DJ and sound', 'DJ na muziki'],
      ['Photos and video', 'Picha na video'],
    ],
  },
  {
    id: 'mavazi',
    names: ['Attire', 'Mavazi'],
    rows: [
      ["Bride's gown", 'Shela la bibi harusi'],
      ["Groom's suit", 'Suti ya bwana harusi'],
      ['Salon and make-up', 'Saluni na urembo'],
      ['Family and committee outfits', 'Sare za familia na kamati'],
    ],
  },
  {
    id: 'usafiri',
    names: ['Transport and lodging', 'Usafiri na malazi'],
    rows: [
      ["The couple's car", 'Gari la maharusi'],
      ['Transport for the family', 'Usafiri wa ndugu'],
      ['Lodging for guests from afar', 'Malazi ya wageni wa mbali'],
    ],
  },
  {
    id: TIMETABLE_CATEGORY,
    names: ['Times of the day', 'Muda wa matukio'],
    rows: [
      ['Church or mosque time', 'Muda wa kanisani au msikitini'],
      ['Reception time', 'Muda wa ukumbini'],
      ['Send-off time', 'Muda wa send-off'],
    ],
  },
  { id: OTHER_CATEGORY, names: ['Other', 'Nyingine'], rows: [['Gifts for the parents', 'Zawadi za wazazi']] },
];
