import { useAccount } from '#/api/account.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import styles from './ChatGreeting.module.css';

export function ChatGreeting() {
  const hour = new Date(useNow()).getHours();
  const { data: account } = useAccount();
  const firstName = (account?.display_name || account?.name)?.trim().split(/\s+/)[0];
  return (
    <h2 className={styles.greeting}>
      {[greetingWords(hour), firstName].filter(Boolean).join(', ')}
    </h2>
  );
}

function greetingWords(hour: number): string {
  if (hour < 5) return 'Up late';
  if (hour < 12) return 'Good morning';
  return hour < 18 ? 'Good afternoon' : 'Good evening';
}
