import { Pencil } from 'lucide-react';
import { useState } from 'react';
import type { Project } from '../../core/contracts/projects.ts';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ProjectForm } from './ProjectForm.tsx';

export function ProjectSettings({ project }: { readonly project: Project }) {
  const { t } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  const close = () => setIsOpen(false);
  return (
    <>
      <section className="panel">
        <h2>{t('editProject')}</h2>
        {isOpen ? (
          <ProjectForm project={project} onSaved={close} onCancel={close} />
        ) : (
          <div className="actions">
            <button type="button" onClick={() => setIsOpen(true)}>
              <Pencil size={20} aria-hidden />
              {t('editProject')}
            </button>
          </div>
        )}
      </section>
      <ObjectEditTools projectId={project.id} kind="Project" id={project.id} canEdit />
    </>
  );
}
