// How a member finds its object; a part of BoundMember.h.

namespace Zelk::bindings {

template <class Lambda>
auto AsFunction(Lambda lambda) {
    return std::function(lambda);
}
template <class Result, class Subject, class... Parameters>
std::function<Result(Subject&, Parameters...)> AsFunction(Result (Subject::*method)(Parameters...)) {
    return method;
}
template <class Result, class Subject, class... Parameters>
std::function<Result(Subject&, Parameters...)> AsFunction(Result (Subject::*method)(Parameters...) const) {
    return method;
}

template <class Subject>
class SubjectFinder {
public:
    Subject* Find(IContext& context) {
        if (!_service) _service = context.Resolve<Subject>();
        return _service.Get();
    }

private:
    base::Ref<Subject> _service;
};

// Another player may have taken the place of the last one since the last call.
template <>
class SubjectFinder<Player> {
public:
    std::shared_ptr<Player> Find(IContext& context);

private:
    std::shared_ptr<SubjectFinder<IPlayerManager>> _players;
};

}  // namespace Zelk::bindings

template <class Result, class Subject, class... Parameters>
bool Zelk::BoundMember::Add(std::string name, std::function<Result(Subject&, Parameters...)> member) {
    using Typed = callables::Typed<Result, Parameters...>;
    const auto bind = [member](base::Ref<IContext> context) {
        bindings::SubjectFinder<std::remove_const_t<Subject>> subject;
        return Typed::Wrap([member, context, subject](Parameters... arguments) mutable -> std::decay_t<Result> {
            return member(*subject.Find(*context), std::forward<Parameters>(arguments)...);
        });
    };
    return base::Registry<BoundMember>::Add(name + "(" + Typed::Describe().ParametersText() + ")", {name, bind});
}
