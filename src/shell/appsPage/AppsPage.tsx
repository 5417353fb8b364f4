/*
 * Gives the dashboards and the apps one page of links. The dashboards come from DashboardList,
 * which reads them itself; this page reads them too, but only to report a failure and offer
 * another try. The app tiles come from the registry and depend on the role of the signed-in
 * account.
 */
import { Link } from 'react-router';
import { useAccount } from '#/api/account.ts';
import { isAppVisible } from '#/ui/app/app.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useDashboards } from '../home/client.ts';
import { DashboardList } from '../home/DashboardList.tsx';
import { adminApp, useRegistry } from '../registry.ts';
import styles from './AppsPage.module.css';

/** On a phone: links to all dashboards and apps. */
export function AppsPage() {
  const { appRegistry } = useRegistry();
  const { data: account } = useAccount();
  // The list is still rendered after a failure, below the message.
  const { isError, readAgain } = useDashboards();
  // The admin app is added last and passes the same filter. Until the account is loaded, the role
  // is undefined.
  const apps = [...appRegistry, adminApp].filter((app) => isAppVisible(app, account?.role));
  return (
    <PageFrame narrow>
      <nav aria-label="Apps" className={styles.page}>
        <section aria-labelledby="dashboards" className={styles.dashboards}>
          <h2 id="dashboards">Dashboards</h2>
          {isError && (
            <ReadFailure action={{ label: 'Try again', run: readAgain }}>
              Could not load dashboards.
            </ReadFailure>
          )}
          <DashboardList looks={{ row: styles.dashboard, link: styles.dashboardLink }} />
        </section>
        <div className={styles.tiles}>
          {apps.map((app) => (
            <Link key={app.id} to={app.path} className={styles.tile}>
              <span className={styles.icon}>
                <app.icon size={19} strokeWidth={1.75} aria-hidden="true" />
              </span>
              {app.label}
            </Link>
          ))}
        </div>
      </nav>
    </PageFrame>
  );
}
