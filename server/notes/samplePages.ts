/**
 * Holds the sample notebook as plain data: small trees of pages about a move, a garden, a trip,
 * books and a job search, and a few single pages. The sample writer goes through the list twice,
 * first creating the pages with their earlier texts and then trashing the marked ones. Titles
 * stand in for ids: the writer gives each title a random id and uses it for parents and for links
 * in double brackets, so a new title must be carried over to both. Dates are relative to the
 * moment of writing.
 */
interface SamplePage {
  /**
   * Must be unique, and is matched letter for letter, capitals included. Two pages with one title
   * would share an id. A misspelled title in a link or parent gets a random id that belongs to no
   * page, so the link has no target.
   */
  title: string;
  /** The title of its parent, which must be above it in this list. */
  under?: string;
  /**
   * Without its prefix: house is stored as icon:house. A page without one, such as Tomatoes, gets
   * null.
   */
  icon?: string;
  /**
   * From 0 to 7 in this list. 0 is a real choice, as on Books, so the writer uses ?? and stores
   * null just for a missing color.
   */
  color?: number;
  /**
   * The age of the current text, in days and fractions of a day: 0.03 is about 43 minutes, 1.2 is
   * 28.8 hours. An earlier text is dated 3.1 days before the one that follows it.
   */
  daysAgo: number;
  /** A title in double brackets becomes a link. */
  body: string;
  /** Its earlier texts, oldest first. */
  earlier?: string[];
  /**
   * The page is trashed one day after its last edit: Flats to view, edited 24.2 days ago, was
   * deleted 23.2 days ago. With daysAgo below 1 the deletion would lie in the future. Sub-pages
   * would go to the trash too, but neither of the two pages marked here has any.
   */
  trashed?: boolean;
}

/**
 * Shared by the later texts of The move, so that these revisions begin alike and differ in what
 * follows.
 */
const moveIntro = 'The keys to the flat at the harbour come on the first of next month.';

/**
 * Written as JSON into a chart block on the Garden page. The five values belong to the five labels
 * in order, so both lists must grow together. The reader leaves chart blocks out of a page's
 * words, so a search for "Tomatoes picked" does not find Garden.
 */
const harvest = {
  type: 'bar',
  title: 'Tomatoes picked',
  unit: 'kg',
  labels: ['Jun', 'Jul', 'Aug', 'Sep', 'Oct'],
  series: [{ name: 'Last year', values: [0.4, 2.1, 4.6, 3.2, 0.8] }],
};

/**
 * The order counts: a parent has to exist when its sub-page is created, and the notebook lists
 * live pages in the order of their creation. Links may point down the list, as from The move to
 * Measurements. Paint and lamps links to Flats to view, which ends in the trash, so that link has
 * no target. The move is the one page with earlier texts: three of them and the current one leave
 * it at version 4 with four revisions.
 */
export const samplePages: SamplePage[] = [
  {
    title: 'The move',
    icon: 'house',
    color: 6,
    daysAgo: 0.03,
    earlier: [
      'Saw the flat at the harbour. Third floor, light from two sides.',
      `${moveIntro}\n\n- [ ] Sign the lease\n- [ ] Give notice on the old flat`,
      `${moveIntro}\n\n- [x] Sign the lease\n- [x] Give notice on the old flat\n- [ ] Book the van`,
    ],
    body: `${moveIntro} Everything that has to happen before then is here, and what has to fit is in [[Measurements]].

## Before the day

- [x] Sign the lease
- [x] Give notice on the old flat
- [ ] Book the van, see [[Van quotes]]
- [ ] Read the meters in both flats
- [ ] Work through [[Change of address]]

## On the day

1. The bed and the kettle go in **last**, so that they come out first.
2. Jonas brings the trolley at eight.
3. Photograph every room before anything is carried in.

> The lift takes 400 kg and stops working if its door is held for more than a minute.`,
  },
  {
    title: 'Van quotes',
    under: 'The move',
    icon: 'truck',
    color: 1,
    daysAgo: 1.2,
    body: `Three firms answered. Kranich is the only one that insures what we carry ourselves, and the only one that could come on a Saturday morning.

| Firm | Price | Hours | Helpers |
| --- | ---: | ---: | --- |
| Kranich Transporte | €340 | 5 | two |
| Blue Cart | €190 | 4 | none |
| Weidner & Daughters | €520 | 8 | three |

Decide by Friday, then tick it off in [[The move]].`,
  },
  {
    title: 'Change of address',
    under: 'The move',
    icon: 'mail',
    daysAgo: 3.3,
    body: `Who still writes to the old flat.

- [x] Bank
- [x] Health insurance
- [ ] Residents’ office, within two weeks
- [ ] Library
- [ ] Forwarding order for six months`,
  },
  {
    title: 'The new flat',
    under: 'The move',
    icon: 'key-round',
    color: 3,
    daysAgo: 5.1,
    body: 'Two rooms, a narrow kitchen and a balcony that faces south-west. The cranes are louder than the street. What grows outside is in [[Balcony boxes]].',
  },
  {
    title: 'Measurements',
    under: 'The new flat',
    icon: 'ruler',
    daysAgo: 5.2,
    body: `Taken at the second viewing, wall to wall, in centimetres.

| Room | Length | Width | Mind |
| --- | ---: | ---: | --- |
| Living room | 520 | 380 | radiator under the window |
| Bedroom | 390 | 310 | door opens inwards |
| Kitchen | 340 | 190 | 58 for the fridge |`,
  },
  {
    title: 'Paint and lamps',
    under: 'The new flat',
    icon: 'lamp',
    color: 3,
    daysAgo: 8.4,
    body: 'Warm white everywhere, and one grey-green wall behind the desk. The bedroom needs a blind that really darkens: short nights end in headaches. Sizes are in [[Measurements]], the old ideas in [[Flats to view]].',
  },
  {
    title: 'Garden',
    icon: 'sprout',
    color: 5,
    daysAgo: 0.9,
    body: `Half of plot 14, shared with Mira. The beds are planned in [[Planting plan]]; last year says that six tomato plants are plenty.

\`\`\`chart
${JSON.stringify(harvest, null, 2)}
\`\`\`

The water is turned on in April. The shed’s key hangs behind the rain barrel.`,
  },
  {
    title: 'Planting plan',
    under: 'Garden',
    icon: 'calendar-days',
    color: 2,
    daysAgo: 4.1,
    body: `Everything moves one bed to the left each year.

| Bed | Spring | Summer |
| --- | --- | --- |
| By the shed | Radishes, spinach | Beans |
| Middle | Peas | [[Tomatoes]] |
| By the path | Lettuce | Courgettes |`,
  },
  {
    title: 'Tomatoes',
    under: 'Planting plan',
    daysAgo: 12.2,
    body: 'Sow indoors in mid-March, plant out after the last frost. Water the soil, *never* the leaves. The small yellow ones did best in the [[Garden]].',
  },
  {
    title: 'Compost',
    under: 'Garden',
    icon: 'leaf',
    color: 5,
    daysAgo: 26.3,
    body: 'Two parts brown to one part green, turned once a month. If it smells, it wants cardboard.',
  },
  {
    title: 'Balcony boxes',
    under: 'Garden',
    icon: 'flower-2',
    color: 4,
    daysAgo: 9.1,
    body: 'Three boxes of 80 cm for [[The new flat]]. It is windy up there: thyme, chives and sea thrift, nothing tall.',
  },
  {
    title: 'Lisbon',
    icon: 'plane',
    color: 1,
    daysAgo: 2.1,
    body: `Two weeks, once the savings goal is full. One week in town, one by the sea, and no more than one plan a day.

- [x] Ask Inês which month is best
- [ ] Compare the night train with flying
- [ ] Find a room near a tram stop

Begin with [[Days in town]], and go through the [[Packing list]] a week before.`,
  },
  {
    title: 'Days in town',
    under: 'Lisbon',
    icon: 'map',
    color: 6,
    daysAgo: 6.2,
    body: `Walk uphill in the morning and take the tram down.

1. The old town and the castle, before nine
2. The ferry across the river for lunch
3. The tile museum, on a day with rain

Evenings: [[Places to eat]].`,
  },
  {
    title: 'Places to eat',
    under: 'Days in town',
    icon: 'utensils',
    color: 7,
    daysAgo: 6.3,
    body: 'From Inês: grilled sardines wherever the menu is written by hand, and custard tarts only while they are warm.',
  },
  {
    title: 'Packing list',
    under: 'Lisbon',
    icon: 'luggage',
    daysAgo: 15.4,
    body: `One bag, to be carried up many stairs.

- [ ] Shoes that grip on cobbles
- [ ] Sleep mask and ear plugs
- [ ] Headache tablets
- [ ] Something from [[Want to read]]`,
  },
  {
    title: 'Books',
    icon: 'book-open',
    color: 0,
    daysAgo: 7.2,
    body: 'A few lines on each book while it is fresh. The pile by the bed is [[Want to read]].',
  },
  {
    title: 'Want to read',
    under: 'Books',
    icon: 'bookmark',
    daysAgo: 10.5,
    body: `No new ones until two of these are done.

- [x] [[The Salt Ledger]]
- [ ] *A Winter of Small Repairs*
- [ ] *Maps for Staying Home*`,
  },
  {
    title: 'The Salt Ledger',
    under: 'Books',
    daysAgo: 18.1,
    body: 'A harbour clerk finds that the books of 1911 list a ship that never sailed. Slow for eighty pages, then I missed my stop.\n\n> Every list is a story with the weather taken out.',
  },
  {
    title: 'Job search',
    icon: 'briefcase',
    color: 2,
    daysAgo: 2.6,
    body: 'What I want: a small team, four days a week, and a way to work that I can cycle. Before every call, read [[Stories for interviews]] and [[Questions to ask]].',
  },
  {
    title: 'Stories for interviews',
    under: 'Job search',
    icon: 'message-square',
    daysAgo: 11.3,
    body: `Two minutes each, and end with what changed.

- **A mistake:** the import that ran twice, and the check that came of it
- **A quarrel:** rewriting against repairing, settled by a week of measuring
- **Proud of:** the handbook that new people still use`,
  },
  {
    title: 'Questions to ask',
    under: 'Job search',
    daysAgo: 13.2,
    body: 'What did the last person in this role go on to do? Who decides what is *not* built? What does an ordinary Tuesday look like?',
  },
  {
    title: 'Bicycle',
    icon: 'bike',
    color: 7,
    daysAgo: 20.2,
    body: 'Frame size 56, hub gears, lights that need no charging. It has to fit into the cellar of [[The new flat]]: the door is 74 cm wide.',
  },
  { title: 'Gift ideas', icon: 'gift', color: 4, daysAgo: 31.1, body: '' },
  {
    title: 'Flats to view',
    under: 'The move',
    icon: 'building',
    daysAgo: 24.2,
    trashed: true,
    body: 'Mill Street was dark, the one at the park too dear. The harbour on Thursday.',
  },
  {
    title: 'Shopping for the party',
    daysAgo: 34.3,
    trashed: true,
    body: 'Lemons, ice, two loaves, candles.',
  },
];
