import { AppIcon } from '#/ui/icons/AppIcon.tsx';

const references = [
  'icon:folder',
  'rainbow',
  'emoji:1f525',
  'emoji:1f60a',
  'icon:no-such-icon',
  'nothing at all',
];

export default function IconsPage() {
  return (
    <main style={{ padding: 24, display: 'grid', gap: 16 }}>
      <h1>Icons</h1>
      {(['xs', 'sm', 'md', 'lg'] as const).map((size) => (
        <div key={size} style={{ display: 'flex', gap: 12, alignItems: 'center' }}>
          {references.map((icon, index) => (
            <span key={icon} style={{ display: 'flex', gap: 4, alignItems: 'center' }}>
              <AppIcon icon={icon} size={size} color={index} label={icon} />
              <AppIcon icon={icon} size={size} color={index} variant="tile" />
              <AppIcon icon={icon} size={size} variant="tile" fallback="icon:heart" />
            </span>
          ))}
        </div>
      ))}
    </main>
  );
}
