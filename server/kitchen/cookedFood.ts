/*
 * Tracks how many portions of a dish are left and what became of the others. Eating and discarding
 * both end in `take`, which refuses impossible amounts and then saves the count, the status and a
 * new activity together, so that they agree.
 */
import type {
  NewPreparedFood,
  PreparedFood,
  PreparedFoodWithHistory,
} from '#/apps/kitchen/stock/records.ts';
import { plural } from '#/ui/kit/plural.ts';
import { found, Refusal } from '../family.ts';
import type { Records } from '../store.ts';
import { add, type Ground } from './ground.ts';

/** Leftovers and dishes cooked in advance, counted in portions. */
export class CookedFood {
  private readonly ground: Ground;
  private readonly stored: Records<PreparedFoodWithHistory>;

  constructor(ground: Ground) {
    this.ground = ground;
    this.stored = ground.records('cooked-food');
  }

  dishes(): PreparedFood[] {
    return this.stored.list().map(({ activities: _, ...dish }) => dish);
  }

  dish(id: string): PreparedFoodWithHistory {
    return found(this.stored.get(id), 'Cooked food');
  }

  add(body: NewPreparedFood): PreparedFoodWithHistory {
    // A new dish starts with its full number of portions. These fields follow the body and so
    // override it.
    return add(this.stored, {
      ...body,
      status: 'active',
      remaining_portions: body.total_portions,
      prepared_at: this.ground.now(),
      activities: [],
    });
  }

  eat(id: string, portions: number, notes: string | null): void {
    this.take(this.dish(id), 'consumed', portions, notes);
  }

  discard(id: string): void {
    const dish = this.dish(id);
    // Taking everything that is left brings the count to 0, which gives the dish its final status.
    this.take(dish, 'discarded', dish.remaining_portions, null);
  }

  remove(id: string): void {
    this.stored.remove(this.dish(id).id);
  }

  private take(
    dish: PreparedFoodWithHistory,
    activity_type: 'consumed' | 'discarded',
    portions: number,
    notes: string | null,
  ): void {
    if (dish.status !== 'active') throw new Refusal(409, 'Nothing is left of this dish.');
    const left = dish.remaining_portions - portions;
    if (left < 0)
      throw new Refusal(409, `Only ${plural(dish.remaining_portions, 'portion')} left.`);
    // Applies when nothing is left: of 4 portions, eating 1 leaves 3 and the dish active, and
    // eating those 3 makes it finished.
    const ending = activity_type === 'consumed' ? 'finished' : 'discarded';
    const occurred_at = this.ground.now();
    this.stored.save(dish.id, {
      ...dish,
      status: left ? 'active' : ending,
      remaining_portions: left,
      activities: [
        ...dish.activities,
        { id: crypto.randomUUID(), activity_type, portions, notes, occurred_at },
      ],
    });
  }
}
