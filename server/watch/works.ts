/*
 * Holds the invented films, series and anime that stand in for a provider's database. Three tables
 * of short rows are turned into works by one function, which derives the id from the name, and are
 * joined into a single list. Openings are numbers of days from today, so an upcoming title stays
 * upcoming however late the server runs. The catalogue turns them into real dates when it
 * describes a work.
 */
import type { WatchKind } from '#/apps/watch/records.ts';

/** An invented title of the catalogue. */
export interface Work {
  /**
   * Used in addresses, stored as the external id of imported titles, and taken as the seed for
   * episode names, cast and cover. A changed id gives the work another look and cuts the link to
   * entries imported before.
   */
  id: string;
  name: string;
  /**
   * Doesn't tell a film from a series, since anime can be either; the presence of seasons does.
   */
  kind: WatchKind;
  /**
   * Searched together with the name, so "music" finds Low Tide Waltz.
   */
  genres: string[];
  synopsis: string;
  /**
   * The length of a film, or of one episode of a series.
   */
  minutes: number;
  /** Days from today to its release or premiere; null when nobody knows. */
  opens: number | null;
  /** The episodes of each season, a week apart; a season a year. A film has none. */
  seasons?: number[];
  /**
   * How many episodes go into season 0, weekly from 200 days after the premiere. They are left out
   * of the episode count: Ministry of Weather counts 18 but lists 20 episodes.
   */
  specials?: number;
  /**
   * Makes the cover address null, so the sample also has a title without a picture.
   */
  hasNoCover?: boolean;
}

/**
 * Fields go by position, so their order must match the destructuring in ofKind. The last one is
 * for what only some works have, such as seasons.
 */
type Row = [
  name: string,
  opens: number | null,
  minutes: number,
  genres: string,
  synopsis: string,
  more?: Partial<Work>,
];

// biome-ignore format: a table
const films: Row[] = [
  ['The Last Ferry to Alcântara', -900, 112, 'Drama, Romance', 'Two strangers miss the same boat and walk the long way round the river, a night that neither of them mentions at home.'],
  ['Paper Lighthouse', -2400, 98, 'Drama', 'A retired keeper rebuilds his lighthouse from cardboard in a flat on the ninth floor, and ships begin to steer by it.'],
  ['A Quiet Heist', -420, 121, 'Crime, Comedy', 'Four librarians plan to return a stolen manuscript without anybody noticing that it was ever gone.'],
  ['Orbit of Small Things', -200, 134, 'Science fiction', 'The cleaner of a space station finds that everything lost on board comes back after ninety minutes.'],
  ['Uphill Both Ways', -1300, 89, 'Documentary, Sport', 'A year with the slowest team ever to finish a mountain bicycle race.'],
  ['The Winter Tenant', -3100, 104, 'Mystery', 'Somebody has been paying the rent on an empty room for thirty years.', { hasNoCover: true }],
  ['Salt and Saffron', -640, 107, 'Comedy', 'Two sisters inherit one restaurant and cook on alternate days.'],
  ['Northern Static', -75, 116, 'Thriller', 'A night presenter hears tomorrow’s shipping forecast, with one ship missing.'],
  ['The Cartographer’s Daughter', -1800, 128, 'Adventure', 'She sets out for the island that her father made up to catch copyists.'],
  ['Seven Empty Chairs', -5200, 95, 'Mystery, Drama', 'A dinner is laid for eight, and one guest arrives.'],
  ['Low Tide Waltz', 12, 101, 'Romance, Music', 'A dance hall on the sands opens only between the tides.'],
  ['The Glass Orchard', 33, 119, 'Fantasy', 'A village grows fruit that shows what its eater has forgotten.'],
  ['Second Breakfast Club', 5, 93, 'Comedy', 'Night workers meet at dawn to put the world right.'],
  ['Meridian Zero', 26, 141, 'Science fiction, Thriller', 'The clocks of the world disagree by a second, then by two.'],
  ['What the Heron Saw', 54, 86, 'Documentary', 'One pond, one bird, four seasons.'],
  ['Return Ticket', 81, 110, 'Drama', 'A conductor takes her own train to the end of the line for the first time.'],
];

// biome-ignore format: a table
const series: Row[] = [
  ['Harbour Lights', -397, 48, 'Drama, Mystery', 'A harbour pilot comes home to take over her father’s boat and finds a logbook of ships that never docked. Each season follows one of them, through the customs house, the fish market and the families who have run the quay for a century, while the town prepares to sell its waterfront to a buyer whom nobody has met. What she learns will cost her either the boat or the town.', { seasons: [8, 10] }],
  ['The Night Bakery', -300, 28, 'Comedy', 'Between midnight and six, a bakery is the only door open in town.', { seasons: [8] }],
  ['Ministry of Weather', -1200, 42, 'Comedy, Fantasy', 'The civil servants who decide on rain face a budget review.', { seasons: [6, 6, 6], specials: 2 }],
  ['Tales from the Tram', null, 15, 'Documentary', 'Ten stops, ten passengers, filmed in a year that nobody wrote down.', { seasons: [10] }],
  ['Cold Case Kitchen', -1500, 45, 'Crime', 'A food historian solves old crimes by what was on the table.', { seasons: [12, 12] }],
  ['The Long Thaw', -800, 55, 'Drama, Thriller', 'A glacier gives back, one by one, what a valley hid in it.', { seasons: [6] }],
  ['Open Plan', -1000, 24, 'Comedy', 'An office without walls, and eleven people who would like some.', { seasons: [10, 10] }],
  ['Signal Hill', 19, 50, 'Science fiction', 'A radio telescope gets an answer to a message that has not been sent yet.', { seasons: [8] }],
  ['Allotment Wars', -24, 30, 'Comedy, Documentary', 'Twelve gardens, one water tap.', { seasons: [9] }],
  ['The Understudy', -560, 44, 'Drama', 'She knows every line of somebody else’s life.', { seasons: [8, 8] }],
  ['Deep Field', -150, 52, 'Documentary', 'What lives in one square metre of meadow.', { seasons: [5] }],
  ['Customs and Duties', -2000, 40, 'Crime, Comedy', 'The smallest border post in Europe has never caught anybody.', { seasons: [6, 6, 8] }],
  ['The Ninth Floor', 40, 47, 'Mystery', 'The lift stops at a floor that the plans do not show.', { seasons: [6] }],
  ['Slow Trains', 68, 58, 'Documentary, Travel', 'Across a continent without ever taking the express.', { seasons: [7] }],
];

// biome-ignore format: a table
const anime: Row[] = [
  ['Lantern Courier', -1700, 24, 'Anime, Adventure, Fantasy', 'A girl carries the last flame from town to town, and may never let it see the rain.', { seasons: [240] }],
  ['Tea House at the End of the Line', -47, 23, 'Anime, Slice of life', 'Whoever falls asleep on the last train is served one cup.', { seasons: [12] }],
  ['Clockwork Koi', -950, 24, 'Anime, Science fiction', 'An apprentice mends the mechanical fish that keep a floating city level.', { seasons: [13] }],
  ['The Cloud Shepherd', -1400, 102, 'Anime, Fantasy', 'A boy loses one cloud of his flock and follows it over the sea.'],
  ['Pedal Storm Academy', -700, 24, 'Anime, Sport', 'Five pupils, four bicycles and a national championship.', { seasons: [24] }],
  ['Moth and Moon', -330, 22, 'Anime, Romance', 'Letters between a night school and a day school, left in the same desk.', { seasons: [12] }],
  ['Ink Fox Detective', -2100, 25, 'Anime, Mystery', 'A drawing steps off its scroll whenever somebody lies.', { seasons: [13, 13] }],
  ['Garden of Engines', 47, 24, 'Anime, Science fiction', 'After the war, the great machines take up farming.', { seasons: [12] }],
  ['Snow Letter', 61, 94, 'Anime, Drama', 'A postman has one winter to find an address that melts.'],
  ['Noodle Knight', -120, 12, 'Anime, Comedy', 'Sworn to defend the realm, after the lunch rush.', { seasons: [14] }],
];

/**
 * The id is the name in plain letters and hyphens. NFD splits an accented letter into the letter
 * and its mark, and the last step drops the mark: "Alcântara" becomes "alcantara", where without
 * the split the whole letter would go. Lower case and hyphens have to come before that step, or
 * capitals and spaces would be removed as well. Digits are dropped too, so two names that differ
 * only in a number would get the same id, and a lookup would find the first. Extra fields come
 * last and can override the derived ones.
 */
const ofKind = (kind: WatchKind, rows: Row[]) =>
  rows.map<Work>(([name, opens, minutes, genres, synopsis, more]) => ({
    id: name
      .normalize('NFD')
      .toLowerCase()
      .replaceAll(' ', '-')
      .replaceAll(/[^a-z-]/g, ''),
    name,
    kind,
    opens,
    minutes,
    genres: genres.split(', '),
    synopsis,
    ...more,
  }));

/**
 * The order matters. A cover's main colour depends on the work's place in this list: the first
 * gets hue 140, the second 277.5. A row inserted in the middle therefore recolours the covers
 * after it, while one added at the end of the last table leaves the others as they are. Discovery
 * also cuts its pages in this order.
 */
export const works = [
  ...ofKind('movie', films),
  ...ofKind('tv', series),
  ...ofKind('anime', anime),
];
