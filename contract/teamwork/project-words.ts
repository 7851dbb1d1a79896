/** What the server says in English of a project, with its Swahili. */
export const PROJECT_STAGES = {
  'Set up': 'Umeanzishwa',
  Priced: 'Bei zimewekwa',
  'Work started': 'Kazi imeanza',
  'First certificate': 'Cheti cha kwanza',
  'Work finished': 'Kazi imekwisha',
  'Handed over': 'Umekabidhiwa',
};

/** News that the customer of a project is told. */
export const PROJECT_NEWS = {
  'Project set up': 'Mradi umeanzishwa',
  'Work completed': 'Kazi imekamilika',
  'Certificate issued': 'Cheti kimetolewa',
  'Defect recorded': 'Kasoro imerekodiwa',
};
