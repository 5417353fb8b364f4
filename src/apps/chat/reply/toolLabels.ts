/*
 * Turns the name of a tool into a phrase for people, one while the call runs and another once it
 * has finished. The phrases come from a table by verb, in which an object is written once for both
 * states; as the module loads, the table is flattened into a map from tool name to both phrases. A
 * name that isn't in the map is made readable instead, so a tool without an entry still gets a
 * label. The loop that fills the map must stay below the table and the map, as it uses both at
 * once.
 */
import { capitalised } from '#/ui/kit/texts.ts';

/** Describes a running or finished call: "Reading a note", "Read a note". */
export function toolLabel(name: string, running: boolean): string {
  // Index 0 is the running form, 1 the finished one. The name must match an entry in full:
  // "save_job" gives "Saved a role", but "apps__save_job" is not found and reads the same in both
  // states. Being a Map, it also doesn't match inherited names such as "constructor".
  return toolLabels.get(name)?.[running ? 0 : 1] ?? humanizeToolName(name);
}

export function humanizeToolName(name: string): string {
  // Each underscore becomes a space of its own, so a double one leaves two spaces.
  const words = name.replaceAll('_', ' ');
  return capitalised(words);
}

/** The tools by verb (running, finished), each with what it acts on. */
const toolsByVerb: [running: string, finished: string, objects: Record<string, string>][] = [
  [
    'Reading',
    'Read',
    {
      get_jobs_today: 'Jobs today',
      show_breakdown: 'sectors',
      read_job: 'a role',
      get_time_report: 'your time report',
      get_health_day: 'your health day',
      get_headache_summary: 'your headaches',
      get_medicine_day: "the day's medicines",
      read: 'a file',
      read_page: 'a page',
      get_kitchen: 'your kitchen',
      get_nutrition: 'your nutrition',
      read_recipe: 'a recipe',
      read_note: 'a note',
      read_journal_entry: 'a journal entry',
      get_wallet_overview: 'your wallet overview',
      get_fitness_overview: 'your fitness overview',
      read_watch: 'a Watch title',
      watch_calendar: 'your Watch calendar',
      read_previous_chat: 'a previous chat',
    },
  ],
  [
    'Listing',
    'Listed',
    {
      list_companies: 'companies',
      list_jobs: 'roles',
      list_time_categories: 'time categories',
      list_time_entries: 'time entries',
      list_time_rules: 'time rules',
      list_medicines: 'your medicines',
      list_skills: 'skills',
      ls: 'files',
      list_notes: 'notes',
      list_issues: 'issues',
      list_journals: 'journals',
      list_watch: 'your Watch library',
      list_previous_chats: 'previous chats',
    },
  ],
  [
    'Saving',
    'Saved',
    {
      save_rule: 'a company rule',
      record_watch_session: 'weekly checking',
      save_company: 'a company',
      save_job: 'a role',
      save_skill: 'a skill',
      save_medicine: 'a medicine',
      save_recipe: 'a recipe',
      save_watch: 'a Watch title',
    },
  ],
  [
    'Updating',
    'Updated',
    {
      set_looking: 'your search',
      update_job_application: 'an application',
      update_time_entry: 'a time entry',
      update_health_event: 'a health event',
      update_recipe: 'a recipe',
      update_note: 'a note',
      update_journal_entry: 'a journal entry',
      update_watch: 'a Watch title',
    },
  ],
  [
    'Creating',
    'Created',
    {
      create_time_rule: 'a time rule',
      create_recipe: 'a recipe',
      create_note: 'a note',
      create_issue: 'an issue',
      create_journal_entry: 'a journal entry',
    },
  ],
  [
    'Logging',
    'Logged',
    {
      log_time: 'time',
      log_health_event: 'to Health',
      log_medicine_dose: 'a dose',
      log_meal: 'a meal',
      log_body_measurement: 'a body measurement',
    },
  ],
  [
    'Searching',
    'Searched',
    {
      grep: 'files',
      web_search: 'the web',
      search_notes: 'notes',
      search_watch: 'Watch',
      search_previous_chats: 'previous chats',
    },
  ],
  [
    'Deleting',
    'Deleted',
    {
      delete_time_entry: 'a time entry',
      delete_health_event: 'a health event',
      delete_medicine: 'a medicine',
      delete_meal: 'a meal',
    },
  ],
  [
    'Recording',
    'Recorded',
    { add_stock: 'kitchen stock', record_transaction: 'a transaction', record_watch: 'a viewing' },
  ],
  ['Preparing', 'Prepared', { show_companies: 'companies', show_sorting: 'shelves' }],
  [
    'Changing',
    'Changed',
    { change_medicine_stock: 'medicine stock', set_medicine_reminders: 'medicine reminders' },
  ],
  ['Finding', 'Found', { find: 'files', find_nutrition_reference: 'nutrition references' }],
  [
    'Setting',
    'Set',
    { set_ingredient_nutrition: 'ingredient nutrition', set_dietary_goal: 'your dietary goal' },
  ],
  ['Moving', 'Moved', { shelve_companies: 'companies' }],
  ['Assessing', 'Assessed', { assess_job: 'a role' }],
  ['Starting', 'Started', { start_timer: 'a timer' }],
  ['Stopping', 'Stopped', { stop_timer: 'the timer' }],
  ['Running', 'Ran', { bash: 'a command' }],
  ['Writing', 'Wrote', { write: 'a file' }],
  ['Editing', 'Edited', { edit: 'a file' }],
  ['Adding', 'Added', { add_shopping_items: 'shopping items' }],
  ['Attaching', 'Attached', { link_watch_source: 'Watch metadata' }],
  ['Checking', 'Checked', { watch_providers: 'Watch providers' }],
  ['Refreshing', 'Refreshed', { refresh_watch: 'a Watch title' }],
];

/**
 * These phrases are given whole. The loop below adds to this map, and would replace an entry if
 * the table had the same name.
 */
const toolLabels = new Map([
  ['recommend_watch', ['Looking up a recommendation', 'Prepared a recommendation']],
]);
// Joins verb and object once for each state: `read_note` under "Reading" and "Read" becomes
// "Reading a note" and "Read a note".
for (const [running, finished, objects] of toolsByVerb) {
  for (const [name, object] of Object.entries(objects)) {
    // A name listed under two verbs would keep the phrases of the later one, so a tool should
    // stand in one place only.
    toolLabels.set(name, [`${running} ${object}`, `${finished} ${object}`]);
  }
}
