/*
 * Draws the frame around a page with fixed contents: sidebar, mobile and desktop header, sticky
 * navigation, content and bottom navigation. The entries and the two shared buttons are made once
 * and placed in several of these parts, so that they look the same everywhere. The buttons have no
 * handlers, and the links lead to the same path without its search parameters. It needs a router
 * above it because of the links.
 */
import {
  ArrowLeft,
  Cable,
  FolderOpen,
  House,
  ListChecks,
  LogOut,
  Menu,
  Package,
  Server,
  Upload,
  WifiOff,
} from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useTexts } from '../../src/translations/useTexts.ts';

/** The style of the frame, without its behaviour. */
export function Frame({ children }: { readonly children: ReactNode }) {
  const { t } = useTexts();
  // Used by both the sidebar and the bottom navigation. Both mark index 2, projects, as the
  // current page, so a new entry before it would shift that mark. The label is also the React key
  // and has to be unique within the list.
  const entries = [
    { label: t('ui339.home'), icon: House },
    { label: t('ui339.tasks'), icon: ListChecks },
    { label: t('ui339.projects'), icon: FolderOpen },
    { label: t('ui339.more'), icon: Menu },
  ];
  // One element placed in both headers. React renders each place separately, so sharing it is
  // fine. The icon is hidden from screen readers, which get the aria-label instead.
  const logout = (
    <button type="button" className="icon" aria-label={t('logout')}>
      <LogOut size={22} aria-hidden />
    </button>
  );
  // The 7 is fixed and appears again in the offline pill of the sticky navigation. Change both
  // together, or the frame shows two different queues.
  const sync = (
    <button type="button" className="icon compact-sync pending" aria-label={t('syncControl.pending')}>
      <Upload size={20} aria-hidden /> 7
    </button>
  );
  // Both headers and both navigations are in the markup at the same time. Nothing here chooses
  // between them by screen width, so that is left to the styles. In the lists, `icon` is renamed
  // to `Icon`, because JSX takes a lower-case name for an HTML tag.
  return (
    <div className="v339">
      <aside className="v-sidebar">
        <Link to="?" className="brand">
          {t('brand')}
        </Link>
        <nav aria-label={t('navigation')}>
          {entries.map(({ label, icon: Icon }, index) => (
            <Link key={label} to="?" aria-current={index === 2 ? 'page' : undefined}>
              <Icon size={20} aria-hidden /> {label}
            </Link>
          ))}
          <h2>{t('ui339.objects')}</h2>
          {[
            { label: t('ui339.categories.kvz'), icon: Server },
            { label: t('ui339.categories.cables'), icon: Cable },
            { label: t('materials.title'), icon: Package },
          ].map(({ label, icon: Icon }) => (
            <Link key={label} to="?">
              <Icon size={20} aria-hidden /> {label}
            </Link>
          ))}
        </nav>
      </aside>
      <div className="v-workspace">
        <header className="v-mobile-header">
          <button type="button" className="icon" aria-label={t('back')}>
            <ArrowLeft size={22} aria-hidden />
          </button>
          <Link to="?" className="name">
            {t('brand')}
            <small>{t('employee')}</small>
          </Link>
          {sync}
          {logout}
        </header>
        <header className="v-desktop-header">
          {sync}
          <span>Jana Vogt</span>
          <span className="badge">{t('admin')}</span>
          {logout}
        </header>
        <nav className="nrv-sticky-nav" aria-label={t('screenNav.back')}>
          <button type="button" className="icon" aria-label={t('screenNav.back')}>
            <ArrowLeft size={22} aria-hidden />
          </button>
          <button type="button" className="icon" aria-label={t('screenNav.home')}>
            <House size={22} aria-hidden />
          </button>
          <span className="title">{t('screenNav.titles.kvz')}</span>
          <span className="nrv-conn-pill is-offline has-pending">
            <WifiOff size={16} aria-hidden /> {t('screenNav.offline')}
            <span className="nrv-conn-queue">7</span>
          </span>
        </nav>
        <main className="v-content">{children}</main>
        <nav className="v-bottom-nav" aria-label={t('ui339.mobileNavigation')}>
          {entries.map(({ label, icon: Icon }, index) => (
            <Link key={label} to="?" aria-current={index === 2 ? 'page' : undefined}>
              <Icon size={24} aria-hidden /> {label}
            </Link>
          ))}
        </nav>
      </div>
    </div>
  );
}
