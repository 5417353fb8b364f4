/** The sections of the icon picker; those after the user's own icons show the catalogue. */
export const iconPickerSections = [
  { id: 'recent', label: 'Recent', jumpIcon: 'icon:clock' },
  { id: 'custom', label: 'Custom', jumpIcon: 'icon:image-plus' },
  { id: 'feelings', label: 'Feelings', jumpIcon: 'icon:smile' },
  { id: 'notes', label: 'Notes', jumpIcon: 'icon:book-open' },
  { id: 'work', label: 'Work', jumpIcon: 'icon:briefcase' },
  { id: 'health', label: 'Health', jumpIcon: 'icon:heart-pulse' },
  { id: 'drinks', label: 'Drinks & Food', jumpIcon: 'icon:cup-soda' },
  { id: 'life', label: 'Life & Travel', jumpIcon: 'icon:compass' },
] as const;

export type IconPickerSection = (typeof iconPickerSections)[number];
