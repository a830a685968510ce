import { NavLink } from 'react-router';
import { useTexts } from '../../translations/useTexts.ts';
import { BOTTOM_NAV_ITEMS } from './navigationItems.ts';

export function BottomNav() {
  const { t } = useTexts();
  return (
    <nav className="v-bottom-nav" aria-label={t('ui339.mobileNavigation')}>
      {BOTTOM_NAV_ITEMS.map(({ to, text, icon: Icon }) => (
        <NavLink key={to} to={to}>
          <Icon size={24} aria-hidden />
          {t(text)}
        </NavLink>
      ))}
    </nav>
  );
}
