/** The icons whose drawings are bundled with the app: those used by lists, quick icons and fallbacks. */
export const eagerIconNames: readonly string[] = `
  activity alarm-clock angry archive award backpack banknote battery bed beer bike bone book book-open
  bookmark bottle-wine brain briefcase bug calendar camera car check-circle-2 circle circle-alert
  clapperboard clock cloud cloud-rain code coffee compass credit-card cup-soda database droplet
  droplets dumbbell ear eye file-code file-text film flag flame flower-2 folder footprints frown
  gamepad-2 gem gift git-branch glass-water globe graduation-cap hammer hand heart heart-pulse home
  house image-plus inbox key landmark laptop layers leaf lightbulb link list list-checks lock mail map
  medal meh message-square mic milk moon mountain music network notebook-pen package palette paw-print
  pen-line pencil phone piggy-bank pill pin pizza plane receipt repeat rocket salad search server
  settings shield shopping-bag shopping-basket shopping-cart smile smile-plus soup sparkles sprout
  square-check star stethoscope sun tag target tent terminal thermometer timer trees trophy tv umbrella
  upload users utensils video wallet watch waves wifi wind wine wrench zap
`
  .trim()
  .split(/\s+/);
