/*
 * Offers Tanzanian places as a tree, from regions through districts down to sample wards and
 * streets. Two text tables are turned into nested places once, when the module loads, and lookups
 * then walk that tree by name. The tables are joined by spelling alone: a sample key must repeat
 * the names above it exactly, or its places silently go missing.
 */
import type { NamedPlace } from '#contract/microfinance/clients/place-requests.ts';

/**
 * At the lowest known level the list is empty, not absent, so a reader can go down without
 * checking.
 */
export interface Place extends NamedPlace {
  within: Place[];
}

/** Every region with its postcode and its districts. */
const REGIONS: [name: string, postcode: string, districts: string][] = [
  ['Arusha', '23000', 'Arumeru, Arusha, Karatu, Longido, Monduli, Ngorongoro'],
  ['Dar es Salaam', '11000', 'Ilala, Kigamboni, Kinondoni, Temeke, Ubungo'],
  ['Dodoma', '41000', 'Bahi, Chamwino, Chemba, Dodoma, Kondoa, Kongwa, Mpwapwa'],
  ['Geita', '30000', "Bukombe, Chato, Geita, Mbogwe, Nyang'hwale"],
  ['Iringa', '51000', 'Iringa, Kilolo, Mufindi'],
  ['Kagera', '35000', 'Biharamulo, Bukoba, Karagwe, Kyerwa, Missenyi, Muleba, Ngara'],
  ['Kaskazini Pemba', '75000', 'Micheweni, Wete'],
  ['Kaskazini Unguja', '73000', 'Kaskazini A, Kaskazini B'],
  ['Katavi', '50000', 'Mlele, Mpanda, Tanganyika'],
  ['Kigoma', '47000', 'Buhigwe, Kakonko, Kasulu, Kibondo, Kigoma, Uvinza'],
  ['Kilimanjaro', '25000', 'Hai, Moshi, Mwanga, Rombo, Same, Siha'],
  ['Kusini Pemba', '74000', 'Chake Chake, Mkoani'],
  ['Kusini Unguja', '72000', 'Kati, Kusini'],
  ['Lindi', '65000', 'Kilwa, Lindi, Liwale, Nachingwea, Ruangwa'],
  ['Manyara', '27000', "Babati, Hanang', Kiteto, Mbulu, Simanjiro"],
  ['Mara', '31000', 'Bunda, Butiama, Musoma, Rorya, Serengeti, Tarime'],
  ['Mbeya', '53000', 'Chunya, Kyela, Mbarali, Mbeya, Rungwe'],
  ['Mjini Magharibi', '71000', 'Magharibi A, Magharibi B, Mjini'],
  ['Morogoro', '67000', 'Gairo, Kilombero, Kilosa, Malinyi, Morogoro, Mvomero, Ulanga'],
  ['Mtwara', '63000', 'Masasi, Mtwara, Nanyumbu, Newala, Tandahimba'],
  ['Mwanza', '33000', 'Ilemela, Kwimba, Magu, Misungwi, Nyamagana, Sengerema, Ukerewe'],
  ['Njombe', '59000', "Ludewa, Makete, Njombe, Wanging'ombe"],
  ['Pwani', '61000', 'Bagamoyo, Kibaha, Kibiti, Kisarawe, Mafia, Mkuranga, Rufiji'],
  ['Rukwa', '55000', 'Kalambo, Nkasi, Sumbawanga'],
  ['Ruvuma', '57000', 'Mbinga, Namtumbo, Nyasa, Songea, Tunduru'],
  ['Shinyanga', '37000', 'Kahama, Kishapu, Shinyanga'],
  ['Simiyu', '39000', 'Bariadi, Busega, Itilima, Maswa, Meatu'],
  ['Singida', '43000', 'Ikungi, Iramba, Manyoni, Mkalama, Singida'],
  ['Songwe', '54000', 'Ileje, Mbozi, Momba, Songwe'],
  ['Tabora', '45000', 'Igunga, Kaliua, Nzega, Sikonge, Tabora, Urambo, Uyui'],
  ['Tanga', '21000', 'Handeni, Kilindi, Korogwe, Lushoto, Mkinga, Muheza, Pangani, Tanga'],
];

/** Below the districts these are samples, listed by the name of the place above. A number is a postcode. */
const SAMPLES: Record<string, string> = {
  'Dar es Salaam/Ilala': 'Buguruni 12102, Ilala 12101, Kariakoo 11106, Kivukoni 11101, Tabata 12103, Vingunguti 12109',
  'Dar es Salaam/Ilala/Buguruni': 'Kisiwani, Madenge, Malapa, Mnyamani',
  'Dar es Salaam/Ilala/Kariakoo': 'Kariakoo Kaskazini, Kariakoo Magharibi, Kariakoo Mashariki',
  'Dar es Salaam/Kigamboni': 'Kibada, Kigamboni, Mjimwema, Vijibweni',
  'Dar es Salaam/Kinondoni': 'Kawe 14121, Kijitonyama 14113, Magomeni 14101, Mikocheni 14112, Msasani 14111',
  'Dar es Salaam/Kinondoni/Kijitonyama': 'Alimaua, Bwawani, Mpakani, Mwenge',
  'Dar es Salaam/Temeke': "Chang'ombe, Keko, Kurasini, Mbagala, Tandika, Temeke 15101",
  'Dar es Salaam/Ubungo': 'Kimara, Mabibo, Manzese, Mbezi, Sinza 16102, Ubungo 16103',
  'Arusha/Arusha': 'Kaloleni 23102, Kati 23104, Lemara, Ngarenaro, Sekei 23101, Sombetini, Themi',
  'Arusha/Arumeru': 'Akheri, Maji ya Chai, Poli, Usa River',
  'Arusha/Arumeru/Akheri': 'Akheri, Nguruma, Patandi',
  'Arusha/Arumeru/Akheri/Patandi': 'Patandi Juu, Patandi Kati, Tengeru Sokoni',
  'Dodoma/Dodoma': 'Kikuyu Kaskazini, Kizota, Madukani, Majengo, Makole',
  'Kilimanjaro/Moshi': 'Bondeni, Kiboriloni, Majengo, Njoro, Pasua',
  'Mbeya/Mbeya': 'Forest, Iyunga, Ruanda, Sisimba, Uyole',
  'Mwanza/Nyamagana': 'Igogo, Mirongo, Mkuyuni, Nyamagana, Pamba',
};

/**
 * Districts are passed in by the caller; below them the default finds the names by path. Dar es
 * Salaam/Ilala lists Buguruni, whose own path lists Kisiwani, and there the descent ends because
 * that path has no entry. The full path also keeps apart places that share a name, such as Majengo
 * in Dodoma and in Moshi.
 */
function placesIn(path: string, names = SAMPLES[path]): Place[] {
  return (names?.split(', ') ?? []).map((entry) => {
    // Splits only at a space followed by digits up to the end. Ilala 12101 gives a name and a
    // postcode, while Maji ya Chai stays whole and has no postcode.
    const [name = '', postcode] = entry.split(/ (?=\d+$)/);
    return { name, postcode, within: placesIn(`${path}/${name}`) };
  });
}

/**
 * Lookups hand out these very arrays and not copies, so a caller that sorts or changes a result
 * would change it for everyone.
 */
const TANZANIA = REGIONS.map(([name, postcode, districts]): Place => ({
  name,
  postcode,
  within: placesIn(name, districts),
}));

/** The places directly within the one that the names lead to, region first. */
export function placesWithin(...names: (string | undefined)[]): Place[] {
  // Each name narrows the list to what lies within it, ignoring case and outer spaces, so "dar es
  // salaam" and " Ilala " lead to the wards of Ilala. No names at all give the regions. A name
  // that is unknown or undefined gives an empty list, and it stays empty for the names after it.
  return names.reduce(
    (places, name) => places.find((place) => place.name.toLowerCase() === name?.trim().toLowerCase())?.within ?? [],
    TANZANIA,
  );
}
