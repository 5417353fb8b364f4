/*
 * Places the day card and the quick meals side by side and opens the goals dialog over them. Both
 * the header button and the day card's hint open that dialog, so its open state lives here, above
 * the two.
 */
import { Target } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { DailyGoalsDialog } from './DailyGoalsDialog.tsx';
import { MealsDayCard } from './MealsDayCard.tsx';
import styles from './meals.module.css';
import { QuickMealsCard } from './QuickMealsCard.tsx';

/** What was eaten on a day compared to the daily goals, with the quick meals beside it. */
export function MealsPage() {
  const [isSettingGoals, setSettingGoals] = useState(false);
  // The dialog is mounted only while it is open. Each opening therefore starts a new form and a
  // new save state, with nothing left from a dialog that was closed earlier.
  return (
    <PageFrame>
      <PageHeader
        title="Meals"
        actions={
          <>
            <Button asChild variant="ghost">
              <Link to="/meals/nutrition">Nutrition</Link>
            </Button>
            <Button variant="ghost" onClick={() => setSettingGoals(true)}>
              <Target size={16} aria-hidden="true" />
              Daily goals
            </Button>
          </>
        }
      />
      <div className={styles.columns}>
        <MealsDayCard onSetGoals={() => setSettingGoals(true)} />
        <QuickMealsCard />
      </div>
      {isSettingGoals && <DailyGoalsDialog onClose={() => setSettingGoals(false)} />}
    </PageFrame>
  );
}
