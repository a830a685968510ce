import { useParams } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { ROADMAP_MODULES } from '../../field-work/roadmapModules.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './hub.css';

/** Placeholder page for a module that is planned but doesn't exist yet. */
export function RoadmapModuleStub({ user }: { readonly user: User }) {
  const { t, tFirst } = useTexts();
  const { slug } = useParams();
  const module = ROADMAP_MODULES.find((planned) => planned.slug === slug);
  if (!module) return <ErrorState error={new ApiError(404, 'NOT_FOUND')} />;
  if (module.isForAdmins && user.role !== 'ADMIN')
    return <ErrorState error={new ApiError(403, 'FORBIDDEN')} />;

  const Icon = module.icon;
  return (
    <section className="panel nrv-roadmap-stub" data-testid={`roadmap-module-${module.slug}`}>
      <Icon size={32} aria-hidden />
      <span className="badge">{t('screenNav.modules.badge')}</span>
      <h1>{tFirst([`screenNav.modules.${module.slug}.title`])}</h1>
      <p>{tFirst([`screenNav.modules.${module.slug}.description`])}</p>
      <p className="soft">{t('screenNav.modules.hint')}</p>
    </section>
  );
}
