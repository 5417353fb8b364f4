import { Bookmark, BookmarkCheck, CookingPot, Copy, Pencil, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { MenuItem, MenuLink } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import {
  useDeleteRecipe,
  useFollowedCreators,
  useSetCreatorFollowed,
  useSetRecipeSaved,
} from './client.ts';
import styles from './recipe.module.css';
import { formatCookMinutes, type Recipe, recipePage, recipeShareText } from './records.ts';
import { recipesCrumb } from './trail.ts';

/** A recipe's name and actions, with their results. */
export function RecipeHeader({ recipe }: { recipe: Recipe }) {
  const { id, creator_name: creator, is_saved: isSaved } = recipe;
  const { clipboard } = usePlatform();
  const saving = useSetRecipeSaved(id);
  const following = useSetCreatorFollowed(creator);
  const [isCopied, setCopied] = useState(false);
  const [isDeleting, setDeleting] = useState(false);
  const SavedIcon = isSaved ? BookmarkCheck : Bookmark;

  const copy = async () => {
    const text = recipeShareText(recipe);
    try {
      await clipboard.writeText(text);
      setCopied(true);
    } catch {
      window.prompt('Copy this recipe', text);
    }
  };

  return (
    <>
      <PageHeader
        back={{ to: recipesCrumb.path, label: 'Recipes' }}
        eyebrow={creator && <Creator name={creator} following={following} />}
        title={recipe.name}
        summary={recipeSummary(recipe)}
        actions={
          <>
            <Button variant="ghost" aria-pressed={isSaved} onClick={() => saving.mutate(!isSaved)}>
              <SavedIcon size={16} aria-hidden="true" />
              {isSaved ? 'Saved' : 'Save'}
            </Button>
            <Button asChild>
              <Link to={`${recipePage(id)}/cook`}>
                <CookingPot size={16} aria-hidden="true" />
                Cook
              </Link>
            </Button>
            <MoreMenu label="More recipe actions">
              <MenuLink icon={<Pencil size={16} />} to={`${recipePage(id)}/edit`}>
                Edit
              </MenuLink>
              <MenuItem icon={<Copy size={16} />} onSelect={copy}>
                Copy to share
              </MenuItem>
              <MenuItem danger icon={<Trash2 size={16} />} onSelect={() => setDeleting(true)}>
                Delete
              </MenuItem>
            </MoreMenu>
          </>
        }
      />
      {isCopied && <Notice tone="success">Recipe copied. Paste it into a message or email.</Notice>}
      <SaveFailure saving={saving}>Could not update the saved recipe. Try again.</SaveFailure>
      <SaveFailure saving={following}>Could not change whom you follow. Try again.</SaveFailure>
      {isDeleting && <DeleteDialog recipe={recipe} onClose={() => setDeleting(false)} />}
    </>
  );
}

function recipeSummary({ servings, prep_time_minutes, cook_time_minutes }: Recipe): string {
  const prep = formatCookMinutes(prep_time_minutes);
  const cooking = formatCookMinutes(cook_time_minutes);
  return [
    servings && plural(servings, 'serving'),
    prep && `${prep} prep`,
    cooking && `${cooking} cooking`,
  ]
    .filter(Boolean)
    .join(' · ');
}

function Creator(props: { name: string; following: ReturnType<typeof useSetCreatorFollowed> }) {
  const { name, following } = props;
  const followed = useFollowedCreators().data;
  const isFollowed = following.isPending ? following.variables.followed : followed?.has(name);
  return (
    <span className={styles.creator}>
      By {name}
      <Button
        variant="link"
        size="sm"
        aria-pressed={isFollowed}
        aria-label={`${isFollowed ? 'Unfollow' : 'Follow'} ${name}`}
        onClick={() => following.mutate({ name, followed: !isFollowed })}
      >
        {isFollowed ? 'Following' : 'Follow'}
      </Button>
    </span>
  );
}

function DeleteDialog({ recipe, onClose }: { recipe: Recipe; onClose: () => void }) {
  const navigate = useNavigate();
  const deleting = useDeleteRecipe(recipe);
  const leave = () => navigate(recipesCrumb.path, { replace: true });
  return (
    <ConfirmDialog
      title={`Delete ${recipe.name}?`}
      confirmLabel="Delete recipe"
      cancelLabel="Keep it"
      saving={deleting}
      pending={deleting.isPending}
      failureText="Could not delete this recipe. Try again."
      onConfirm={() => deleting.mutate(undefined, leave)}
      onClose={onClose}
    >
      This removes the recipe from your cookbook.
    </ConfirmDialog>
  );
}
