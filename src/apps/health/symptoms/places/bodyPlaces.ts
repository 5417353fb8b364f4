type Side = 'left' | 'right';

interface BodyArea {
  key: string;
  /** For a part with a left and a right, a noun in lower case, which is put after the side. */
  label: string;
  /** The side shown in its picture. */
  drawnSide: Side | null;
}

export interface BodyPart extends BodyArea {
  sided: boolean;
  areas: readonly BodyArea[];
}

export interface BodyPlace {
  /** Stored in episodes, so it must never change. */
  key: string;
  name: string;
  picture: string;
  part: string;
  partName: string;
  /** Null for the whole part. */
  area: string | null;
  /** Whether its picture has to be mirrored to show this side. */
  mirror: boolean;
}

export const bodyParts: readonly BodyPart[] = [
  single('scalp', 'Scalp'),
  single('face', 'Face'),
  single('neck', 'Neck'),
  single('chest', 'Chest'),
  single('belly', 'Belly'),
  single('upper-back', 'Upper back'),
  single('lower-back', 'Lower back'),
  single('buttocks', 'Buttocks'),
  paired('arm'),
  paired(
    'hand',
    { 'hand-back': 'Back of hand', palm: 'Palm', knuckles: 'Knuckles', nails: 'Nails' },
    'right',
  ),
  paired('leg', { thigh: 'Thigh', knee: 'Knee', shin: 'Shin', 'back-of-knee': 'Back of knee' }),
  paired('foot', {
    'foot-top': 'Top of foot',
    sole: 'Sole',
    heel: 'Heel',
    toes: 'Toes',
    ankle: 'Ankle',
  }),
];

export const bodyPlaces: readonly BodyPlace[] = bodyParts.flatMap((part) => {
  const sides: (Side | null)[] = part.sided ? ['left', 'right'] : [null];
  return sides.flatMap((side) => [part, ...part.areas].map((area) => placeOf(part, area, side)));
});

const placesByKey = new Map(bodyPlaces.map((place) => [place.key, place]));

export const findBodyPlace = (key: string | null | undefined) => placesByKey.get(key ?? '');

/** The first places to choose from, for a symptom's `map`. */
export function wholePartPlaces(map: string | null): BodyPlace[] {
  const isWholeBody = !map || map === 'body';
  return bodyPlaces.filter((place) => !place.area && (isWholeBody || place.part === map));
}

export function placeAreas({ partName }: BodyPlace): BodyPlace[] {
  return bodyPlaces.filter((place) => place.area && place.partName === partName);
}

/** Whether the place with this key is `place`, or one of its areas. */
export function liesIn(key: string | undefined, place: BodyPlace): boolean {
  return key === place.key || (!place.area && findBodyPlace(key)?.partName === place.partName);
}

function single(key: string, label: string): BodyPart {
  return { key, label, sided: false, drawnSide: null, areas: [] };
}

function paired(key: string, labels: Record<string, string> = {}, areasDrawn: Side = 'left') {
  const areas = Object.entries(labels).map(([key, label]) => ({
    key,
    label,
    drawnSide: areasDrawn,
  }));
  return { key, label: key, sided: true, drawnSide: 'left', areas } satisfies BodyPart;
}

function placeOf(part: BodyPart, area: BodyArea, side: Side | null): BodyPlace {
  const named = (label: string) =>
    side ? `${side === 'left' ? 'Left' : 'Right'} ${label.toLowerCase()}` : label;
  return {
    key: side ? `${area.key}-${side}` : area.key,
    name: named(area.label),
    picture: area.key,
    part: part.key,
    partName: named(part.label),
    area: area === part ? null : area.label,
    mirror: side !== area.drawnSide,
  };
}
