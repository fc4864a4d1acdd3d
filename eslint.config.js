/*
 * Lints the TypeScript, the Vue pages and the plain scripts with one flat configuration, in which
 * a later entry overrides an earlier one wherever both match a file. The shared presets therefore
 * come first and the project's own style after them. The rules on unawaited promises and unused
 * names are limited to TypeScript and Vue files, where the project service supplies the types that
 * the promise rule needs.
 */
import stylistic from '@stylistic/eslint-plugin'
import vue from 'eslint-plugin-vue'
import { defineConfig, globalIgnores } from 'eslint/config'
import ts from 'typescript-eslint'

/**
 * The ignore list is an entry of its own because only then does it keep these folders out of the
 * whole run.
 */
export default defineConfig(
  globalIgnores(['dist/', 'android/', 'ios/', 'src/components.d.ts']),
  ts.configs.recommended,
  vue.configs['flat/essential'],
  stylistic.configs.customize({ quoteProps: 'consistent-as-needed', braceStyle: '1tbs' }),
  {
    rules: {
      '@stylistic/arrow-parens': ['error', 'as-needed'],
      '@stylistic/operator-linebreak': ['error', 'before', { overrides: { '=': 'after' } }],
      'array-bracket-spacing': 'error',
      'object-curly-spacing': ['error', 'always'],
      // A line may hold what belongs together.
      '@stylistic/list-style': 'off',
      '@stylistic/max-statements-per-line': 'off',
      '@stylistic/multiline-ternary': 'off',
    },
  },
  {
    files: ['**/*.ts', '**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser, projectService: true, extraFileExtensions: ['.vue'] } },
    rules: {
      // A call that nobody waits for is a report that looks sent and is lost.
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
    },
  },
  {
    // Pages are named by their route.
    files: ['src/**/*.vue'],
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/html-closing-bracket-spacing': 'error',
      'vue/html-indent': 'error',
      'vue/html-quotes': 'error',
      'vue/no-multi-spaces': 'error',
      'vue/no-spaces-around-equal-signs-in-attribute': 'error',
    },
  },
)
